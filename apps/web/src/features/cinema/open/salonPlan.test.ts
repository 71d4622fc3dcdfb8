/*
 * Checks how choices become a request for a salon, and when they give none. Each case starts from
 * the first choices of its channel type and overrides a few, so only what matters to it is written
 * out. One table lists choices that can open with some fields of their request, the other those
 * that must give null.
 */
import { expect, test } from 'vitest'
import { firstChoices, type OpenSalonTarget, type SalonChoices, salonRequest } from './salonPlan'

/**
 * The ids count up from '0', so target('GROUP_DM', 2) has the recipients '0' and '1'; without a
 * number there are none, as in a room.
 */
const target = (channelType: OpenSalonTarget['channelType'], others = 0): OpenSalonTarget => ({
  channelId: '9',
  channelType,
  place: 'Kuzey',
  recipients: Array.from({ length: others }, (_, index) => ({ id: String(index), displayName: `Kişi ${index}` })),
})
const video = { videoId: 'abcdefghijk', title: 'Deniz Feneri' }
/**
 * The overrides are spread last so that they win. A video counts as found unless null is passed.
 */
const request = (where: OpenSalonTarget, choices: Partial<SalonChoices>, found: typeof video | null = video) =>
  salonRequest(where, { ...firstChoices(where), ...choices }, found)

// The expected objects are partial: toMatchObject ignores fields of the request that a row does
// not name.
test.each<[string, OpenSalonTarget, Partial<SalonChoices>, object]>([
  ['a video for two', target('DM', 1), {}, { type: 'duo', sourceRef: video.videoId, remotePolicy: 'all' }],
  ['a file without a name', target('VOICE'), { source: 'local_file', title: '  ' }, { sourceType: 'local_file' }],
  ['a shared screen', target('GROUP_DM', 2), { how: 'screen', title: ' Son Vapur ' }, { title: 'Son Vapur' }],
  ['a showing, which is always a video', target('STAGE'), { how: 'screen', name: ' Pazar ' }, { name: 'Pazar' }],
  [
    'the remote for a room’s people, picked later',
    target('VOICE'),
    { remotePolicy: 'selected' },
    { remoteUserIds: [] },
  ],
  ['holders picked for another policy', target('DM', 1), { holders: ['0'] }, { remoteUserIds: [] }],
])('%s can open', (_, where, choices, expected) => {
  expect(request(where, choices)).toMatchObject(expected)
})

// The same choices go in each time. The stage keeps name and event; the DM drops the name for its
// type, and the title because its film is a video.
test('only a showing has a name and an event, and only a file a title of its own', () => {
  const choices = { name: 'Pazar', eventId: '5', title: 'Son Vapur' }
  expect(request(target('STAGE'), choices)).toMatchObject({ name: 'Pazar', eventId: '5', sourceType: 'youtube' })
  expect(request(target('DM', 1), choices)).not.toHaveProperty('name')
  expect(request(target('DM', 1), choices)).not.toHaveProperty('title')
})

// No video is passed in this table, so the rows about the remote and the kind choose 'screen',
// which needs none; their null then comes from the rule they name.
test.each<[string, OpenSalonTarget, Partial<SalonChoices>]>([
  ['its video is not known', target('DM', 1), {}],
  ['a showing has no link, though a file was chosen', target('STAGE'), { source: 'local_file' }],
  ['nobody has been picked for the remote', target('GROUP_DM', 2), { how: 'screen', remotePolicy: 'selected' }],
  ['its kind belongs elsewhere', target('DM', 1), { how: 'screen', type: 'friends' }],
])('nothing opens while %s', (_, where, choices) => {
  expect(request(where, choices, null)).toBeNull()
})
