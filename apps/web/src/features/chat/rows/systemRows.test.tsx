/*
 * Renders system rows and compares their visible Turkish text, and checks how call lengths are
 * worded. The texts must be loaded before any case runs.
 */
import type { ServerMessage } from '@kelva/contract/records'
import { render, screen } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { OTHER, serverMessage } from '../../../core/messages/fixtures'
import { toMessageItem } from '../../../core/messages/window'
import { ensureNamespaces, i18n } from '../../../core/texts/i18n'
import { callDurationText, SystemRow } from './SystemRow'

beforeAll(() => ensureNamespaces(['chat']))

const actions = { jump: vi.fn(), openPins: vi.fn(), openThread: vi.fn() }
/**
 * The name carries tags on purpose: they must come out as plain characters, not as markup.
 */
function textOf(fields: Partial<ServerMessage>): string {
  render(<SystemRow message={toMessageItem(serverMessage(1, fields))} name="Ece <b>x</b>" actions={actions} />)
  return document.querySelector('.qv-sysmsg-text')!.textContent!
}

// Minutes are rounded before they are split into hours: 7199 seconds are 119.98 minutes, so 120,
// which gives 2 hours and 0 minutes. Below a minute, 59.4 shows as 59 seconds.
test.each([
  [59.4, '59 saniye'],
  [90, '2 dakika'],
  [3661, '1 sa 1 dk'],
  [7199, '2 sa 0 dk'],
])('%s seconds lasted %s', (seconds, text) => {
  expect(callDurationText(i18n.getFixedT('tr', 'chat'), seconds)).toBe(text)
})

// An unknown kind, as in the last case, falls back to 'mesaj 1' instead of an event text.
test.each<[Record<string, unknown>, string]>([
  [{ kind: 'started', total: 2, ready: 2 }, 'Salon açıldı, ikiniz de hazırdınız'],
  [{ kind: 'started', total: 3, ready: 2 }, 'Ece <b>x</b> filmi başlattı · 2 kişi hazırdı'],
  [{ kind: 'pause', positionMs: 90_000 }, "Ece <b>x</b> 0:01:30'da durdurdu"],
  [{ kind: 'intermission' }, 'Ece <b>x</b> 10 dakikalık ara verdi'],
  [{ kind: 'resumed', total: 2, ready: 2 }, 'Herkes hazırdı, film kaldığı yerden devam etti'],
  [{ kind: 'resumed', total: 3, ready: 2 }, 'Film kaldığı yerden devam etti'],
  [{ kind: 'someday' }, 'mesaj 1'],
])('cinema event %o', (meta, text) => {
  expect(textOf({ type: 'SYSTEM_CINEMA', meta })).toBe(text)
})

test('a pin leads to its message while that exists', () => {
  const reference = { id: '7', author: OTHER, content: '', deleted: false }
  textOf({ type: 'SYSTEM_PIN', reference })
  screen.getByRole('button', { name: 'bir mesajı' }).click()
  expect(actions.jump).toHaveBeenCalledWith('7')
  // Clears the first row, or the button queries below would find its buttons too.
  document.body.innerHTML = ''
  textOf({ type: 'SYSTEM_PIN', reference: { ...reference, deleted: true } })
  expect(screen.getAllByRole('button').map((button) => button.textContent)).toEqual(['Tüm sabitlenenleri gör.'])
})
