/*
 * Renders the connection panel for one fixed room and checks, through roles and accessible names,
 * what it shows and offers. The table covers how state, quality and warning together decide the
 * status text and the bars. The last test covers the noise button, the retry button that takes its
 * place, and the row of actions.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { VoiceConnected, type VoiceConnectedProps } from './VoiceConnected'

const draw = (props: Partial<VoiceConnectedProps>) => render(<VoiceConnected room="Lobi" {...props} />)
const names = () => screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'))

// A warning replaces the text only while connected, so the row with `connecting` still reads as
// connecting. Outside `connected` the bars follow the state, whatever quality is given.
test.each([
  [{ quality: 'fair' }, 'Ses bağlı', 'Bağlantı: orta'],
  [{ quality: 'poor' }, 'Bağlantı zayıf', 'Bağlantı: zayıf'],
  [{ quality: 'good', warning: 'Yüksek ping' }, 'Yüksek ping', 'Bağlantı: iyi'],
  [{ state: 'connecting', warning: 'Yüksek ping' }, 'RTC bağlanıyor…', 'Bağlantı: orta'],
  [{ state: 'failed', quality: 'good' }, 'Bağlantı başarısız', 'Bağlantı: zayıf'],
] as const)('%o reads "%s"', (props, status, bars) => {
  draw(props)
  expect(screen.getByRole('status').textContent).toBe(status)
  screen.getByRole('img', { name: bars })
})

test('a failed connection offers another try in place of the noise suppression', async () => {
  const [onRetry, onToggleNoise] = [vi.fn(), vi.fn()]
  const { rerender } = draw({ onRetry, onToggleNoise })
  await userEvent.click(screen.getByRole('button', { name: 'Gürültü engelleme', pressed: true }))
  expect(onToggleNoise).toHaveBeenCalledWith(false)
  // `activity` and `onActivity` are given together: the supplied element wins, and as it is no
  // button, the list has no activity entry.
  rerender(<VoiceConnected room="Lobi" state="failed" onRetry={onRetry} activity={<b>Film</b>} onActivity={vi.fn()} />)
  expect(names()).toEqual(['Yeniden bağlan', 'Kamera', 'Ekran paylaş', 'Bağlantıyı kes'])
})
