/*
 * Checks the text functions with a fake translator, so that expectations show which key was chosen
 * and which values reached it, without real translations. People are built from a name that is
 * also their id, which is how "Ece" in a list of members counts as the owner.
 */
import type { CinemaUser, RemotePolicy, SalonSource, SalonType } from '@kelva/contract/cinema'
import type { TFunction } from 'i18next'
import { expect, test } from 'vitest'
import { driftSecondsText, remoteHolderLabel, salonTitle } from './salonTexts'

/**
 * Gives the key and then the values in the order in which the caller wrote them, joined by spaces.
 */
const t = ((key: string, values: object) => [key, ...Object.values(values ?? {})].join(' ')) as unknown as TFunction
const person = (displayName: string): CinemaUser => ({
  id: displayName,
  displayName,
  username: displayName,
  avatarUrl: null,
  avatarArt: null,
})
const members = (...names: string[]) => names.map((name) => ({ user: person(name) }))
const owner = person('Ece')

// In the last row the owner is missing from the members, so Ece goes in front: Ece and Murat are
// named, Selin and Deniz become the count 2.
test.each([
  ['its own name', 'Korku gecesi', ['Ece', 'Murat'], 'Korku gecesi'],
  ['the owner, who is alone', null, ['Ece'], 'salon.titleSolo Ece'],
  ['the owner, who has left', null, [], 'salon.titleSolo Ece'],
  ['two people', null, ['Murat', 'Ece'], 'salon.titlePair Murat Ece'],
  ['the owner and others', null, ['Murat', 'Selin', 'Deniz'], 'salon.titleMany Ece Murat 2'],
])('a salon is called after %s', (_, name, people, title) => {
  expect(salonTitle(t, { name, owner }, members(...people))).toBe(title)
})

test.each<[string, SalonType, SalonSource, RemotePolicy, string, boolean, string]>([
  ['a broadcast', 'friends', 'screen', 'all', 'Ece', true, 'salon.remoteBroadcaster'],
  ['the audience of a showing', 'community', 'youtube', 'owner', 'Murat', false, 'salon.remoteTeam Işık'],
  ['two people', 'duo', 'youtube', 'all', 'Murat', true, 'salon.remoteBoth'],
  ['the owner', 'duo', 'youtube', 'owner', 'Ece', true, 'salon.remoteMine'],
  ['the others', 'duo', 'youtube', 'owner', 'Murat', false, 'salon.remoteOwner Ece de'],
  ['a chosen one', 'friends', 'youtube', 'selected', 'Murat', true, 'salon.remoteMineSelected'],
])('%s sees who holds the remote', (_, type, sourceType, remotePolicy, meId, isMine, label) => {
  const salon = { type, sourceType, remotePolicy, owner }
  expect(remoteHolderLabel(t, salon, members('Ece', 'Murat'), meId, isMine, 'Işık')).toBe(label)
})

// The sign is dropped: -1234 ms becomes 1.234 s, then "1,2" in Turkish. A whole second keeps its
// zero.
test('a distance has one decimal, written in the form of the language', () => {
  expect(driftSecondsText(t, -1234, 'tr')).toBe('salon.seconds 1,2')
  expect(driftSecondsText(t, 1000, 'en')).toBe('salon.seconds 1.0')
})
