/*
 * Checks that the picker reports an empty result only for a search that has ended, by holding back
 * the second answer while the text grows from "xyz" to "xyzw".
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { fetchGifs, type GifResult } from './api'
import { GifPicker } from './GifPicker'

vi.mock('./api', async (original) => ({ ...(await original<object>()), fetchGifs: vi.fn() }))
beforeAll(() => ensureNamespaces(['chat']))

test('an empty result is reported only when the search has finished', async () => {
  vi.mocked(fetchGifs).mockResolvedValueOnce([])
  render(
    <QueryClientProvider client={new QueryClient()}>
      <GifPicker initialQuery="xyz" autoFocus onPick={vi.fn()} />
    </QueryClientProvider>,
  )
  await screen.findByText('GIF bulunamadı')
  let answer!: (gifs: GifResult[]) => void
  vi.mocked(fetchGifs).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  await userEvent.type(screen.getByRole('textbox'), 'w')
  // The debounced query has yet to catch up with the typed text here, so the comparison of the two
  // must hide the notice.
  expect(screen.queryByText('GIF bulunamadı')).toBeNull()
  await waitFor(() => expect(fetchGifs).toHaveBeenCalledTimes(2))
  // Now the second request is pending and the kept data of "xyz" is still an empty list, so
  // isPlaceholderData has to hide the notice instead.
  expect(screen.queryByText('GIF bulunamadı')).toBeNull()
  answer([])
  await screen.findByText('GIF bulunamadı')
})
