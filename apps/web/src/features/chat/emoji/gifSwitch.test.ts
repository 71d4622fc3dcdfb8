/*
 * Switches GIFs off and on around a mounted hook, with a stubbed fetch as the server's answer, and
 * follows what the hook reports.
 */
import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { applyPlatformConfig } from '../../../core/server/platformConfig'
import { useGifEnabled } from './gifSwitch'

test('what the operators switch reaches an open page, also where GIFs were off when it was opened', async () => {
  let gifEnabled = false
  vi.stubGlobal('fetch', async () => Response.json({ gifEnabled }))
  const switchTo = (gifs: boolean) => act(async () => applyPlatformConfig({ features: { gifs } }))
  await switchTo(false)
  const { result } = renderHook(useGifEnabled)
  expect(result.current).toBe(false)

  // Changed before the switch, because switching on is what makes the hook ask.
  gifEnabled = true
  await switchTo(true)
  await waitFor(() => expect(result.current).toBe(true))
  await switchTo(false)
  // Switching off needs no new answer, so nothing is awaited.
  expect(result.current).toBe(false)
})
