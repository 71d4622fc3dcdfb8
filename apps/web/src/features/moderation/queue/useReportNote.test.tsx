/*
 * Checks that addNote adds to a resolution that is already saved instead of replacing it.
 */
import { ToastProvider } from '@kelva/ui'
import { act, renderHook } from '@testing-library/react'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'
import { api } from '../../../core/server/api'
import { ServerData } from '../../../core/server/ServerData'
import { report } from '../fixtures'
import { useReportNote } from './useReportNote'

const Frame = ({ children }: { children: ReactNode }) => (
  <ServerData>
    <ToastProvider>{children}</ToastProvider>
  </ServerData>
)

test('the note of a colleague who closed the report a moment earlier stays', async () => {
  const closed = { ...report('7', { status: 'DISMISSED', resolution: 'Şakaymış.' }), users: [] }
  // addNote reads this report first, so the patch must contain the colleague's text, a line break
  // and then the new note.
  vi.spyOn(api, 'get').mockResolvedValue(closed)
  const patch = vi.spyOn(api, 'patch').mockResolvedValue(closed)
  const { result } = renderHook(() => useReportNote('7'), { wrapper: Frame })
  // Needs an `act` of its own: addNote uses the note of the render it came from, so it is taken
  // from result.current afterwards.
  act(() => result.current.setNote('Üçüncü kez.'))
  await act(() => result.current.addNote())
  expect(patch).toHaveBeenCalledWith('/reports/7', { resolution: 'Şakaymış.\nÜçüncü kez.' })
  expect(result.current.note).toBe('')
})
