/*
 * Checks the gallery in two ways: the search on its own, through findStories, and the whole page,
 * drawn once with its providers. The search tests compare short strings of group names and story
 * ids, so the order of groups and stories counts too. The page test is slow because it draws the
 * full gallery, which is why it has its own time limit.
 */
import { fireEvent, render, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import { AppProviders } from '../core/start/AppProviders'
import DevUiPage from './DevUiPage'
import { findStories } from './findStories'
import { GALLERY_STORIES } from './stories'

/** A hundred stories take their time on a busy machine. */
const ALL_STORIES_MS = 120_000

/**
 * Turns a search result into one line for a group, such as "Identity: Avatar AvatarStack", which
 * keeps the expected values readable. A search without a match gives an empty array.
 */
const namesOf = (search: string) =>
  findStories(GALLERY_STORIES, search).map(({ name, stories }) => `${name}: ${stories.map(({ id }) => id).join(' ')}`)

// "avatar" reaches ImageCropper through its title, as the id lacks the word. The spaces around
// DURUM have to be trimmed and its case ignored for it to match "Üç durumlu izin".
test.each([
  ['avatar', ['Forms: ImageCropper', 'Identity: Avatar AvatarStack']],
  [' DURUM ', ['Forms: TriStateToggle', 'Chat: MessageStates AttachmentStates ComposerStates']],
  ['01', ['Brand: BrandLogo']],
  ['yok böyle bir şey', []],
])('the search for %j finds titles and identifiers, group by group', (search, found) => {
  expect(namesOf(search)).toEqual(found)
})

test('a dotless i is a capital I in titles, and never one in identifiers', () => {
  expect(namesOf('ıcon (')).toEqual(['Brand: Icon'])
  expect(namesOf('ıconbutton')).toEqual(['Actions: IconButton'])
  // With a plain i this would match the id ImageCropperBanner. The title reads "Image crop
  // (banner", so the dotless form finds nothing there either.
  expect(namesOf('ımagecropperb')).toEqual([])
  expect(namesOf('ICON (')).toEqual(['Brand: Icon'])
})

test(
  'every story draws without a complaint, and what one does to it lasts while it is shown',
  async () => {
    // The spy has to be in place before the render, or complaints from the first draw would be
    // missed.
    const complaints = vi.spyOn(console, 'error').mockImplementation(() => {})
    const { container } = render(
      <MemoryRouter>
        <AppProviders>
          <DevUiPage />
        </AppProviders>
      </MemoryRouter>,
    )
    const all = (selector: string) => Array.from(container.querySelectorAll(selector))
    // The number of stories is fixed here, so adding or removing one means changing it.
    expect(all('article.gallery-card')).toHaveLength(109)
    expect(all('h2[id^="group-"]').at(-1)?.textContent).toBe('Media')
    const ids = all('[id]').map(({ id }) => id)
    // Keeps an id whose first position is not its own, which leaves the repeats: a, b, a gives
    // [a]. Stories share one page, so their ids must not clash.
    expect(ids.filter((id, place) => ids.indexOf(id) !== place)).toEqual([])
    expect(complaints.mock.calls).toEqual([])

    const volume = container.querySelector('#story-Slider input')!
    fireEvent.change(volume, { target: { value: '0' } })
    fireEvent.change(container.querySelector('.gallery-nav input')!, { target: { value: 'slider' } })
    // The list may narrow only after the change event has returned, hence the wait.
    await waitFor(() => expect(all('article.gallery-card')).toHaveLength(1))
    // A disconnected input makes the left side false and fails the test. The same element has to
    // survive the filtering with its value of 0.
    expect(volume.isConnected && volume.getAttribute('aria-valuetext')).toBe('%0')
  },
  ALL_STORIES_MS,
)
