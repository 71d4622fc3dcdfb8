/*
 * Checks what a voice tile shows for each mix of avatar, camera, live picture and stream, what its
 * accessible name tells, and which presses enlarge it. The pictures are recognised by class or
 * tag, and marks and buttons by role and name.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { VoiceTile, type VoiceTileProps } from './VoiceTile'

const DENIZ = { id: '1', name: 'Deniz' }
/**
 * Art without a photo: the case in which a drawn portrait may stand in for the camera.
 */
const withPortrait = { ...DENIZ, avatar: { src: null, art: 'fjord' } }
/**
 * Has both, to show that a photo rules out the drawn portrait even though the art is known.
 */
const withPhoto = { ...DENIZ, avatar: { src: '/deniz.jpg', art: 'fjord' } }

const draw = (props: Partial<VoiceTileProps>) => render(<VoiceTile person={DENIZ} {...props} />).container

test.each<[string, Partial<VoiceTileProps>, string | null]>([
  ['somebody without a camera has their avatar', { person: withPortrait }, '.qv-avatar'],
  ['a portrait looks into the camera', { person: withPortrait, camera: true }, '.qv-vtile-portrait'],
  ['a photo is no camera picture', { person: withPhoto, camera: true }, '.qv-avatar'],
  ['a shared screen takes the whole tile', { person: withPortrait, live: true, media: <video muted /> }, 'video'],
  ['a stream without a picture is a landscape', { stream: 'city' }, '.qv-scene'],
  ['a stream that has not arrived is empty', { live: true, person: withPortrait }, null],
])('%s', (_, props, expected) => {
  const tile = draw(props)
  // Collects all four kinds of picture and not just the expected one, so a tile that shows two at
  // once fails as well.
  const shown = ['.qv-avatar', '.qv-vtile-portrait', 'video', '.qv-scene'].filter((part) => tile.querySelector(part))
  expect(shown).toEqual(expected ? [expected] : [])
})

test('a camera covers the avatar, which is visible until the first picture', () => {
  const tile = draw({ person: withPortrait, camera: true, media: <video muted /> })
  // `querySelectorAll` answers in document order, whatever the order of the selector. The pair
  // therefore proves that the avatar comes before the video, which can then lie on top of it.
  const [avatar, video] = tile.querySelectorAll('.qv-avatar, video')
  expect([avatar?.tagName, video?.tagName]).toEqual(['SPAN', 'VIDEO'])
})

test('the name of the tile tells what its marks show', () => {
  draw({ speaking: true, muted: true, deafened: true })
  screen.getByRole('group', { name: 'Deniz, konuşuyor, Mikrofon kapalı, Sağırlaştırılmış' })
  // This second tile joins the first in the document. Zero viewers is a count like any other and
  // must still be shown.
  draw({ live: true, label: 'Deniz — Satranç', viewers: 0 })
  screen.getByRole('group', { name: 'Deniz — Satranç, CANLI' })
  screen.getByRole('img', { name: '0 izleyici' })
})

test('a double click or Enter on the tile enlarges it; its buttons only do their own', async () => {
  const onFocus = vi.fn()
  const onMore = vi.fn()
  draw({ onFocus, onMore })
  const more = screen.getByRole('button', { name: 'Daha fazla' })
  await userEvent.dblClick(more)
  more.focus()
  await userEvent.keyboard('{Enter}')
  // The double click makes two presses of the button and Enter a third. None of them may reach the
  // tile's own action.
  expect([onFocus.mock.calls.length, onMore.mock.calls.length]).toEqual([0, 3])

  const tile = screen.getByRole('group')
  fireEvent.doubleClick(tile)
  tile.focus()
  await userEvent.keyboard('{Enter}')
  // One call from the double click and one from Enter, both on the tile itself.
  expect(onFocus).toHaveBeenCalledTimes(2)
})

test('a menu replaces the options action', async () => {
  const onMore = vi.fn()
  draw({ onMore, moreMenu: [{ id: 'profile', label: 'Profil' }] })
  await userEvent.click(screen.getByRole('button', { name: 'Daha fazla' }))
  // Waits for the entry, as the menu need not be there as soon as the click returns.
  await screen.findByRole('menuitem', { name: 'Profil' })
  expect(onMore).not.toHaveBeenCalled()
})
