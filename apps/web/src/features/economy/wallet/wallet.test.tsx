/*
 * Runs the chip and the update host together against a mocked `api.get`, with gateway events
 * dispatched by hand. The first test walks one session through an early earning, late public
 * settings, a reconnect and muted toasts, and each step builds on the state left by the one
 * before. The table test needs no rendering: it feeds single entries to the ledger helpers and
 * compares the Turkish wording and the right to appeal.
 */
import type { LedgerEntry } from '@kelva/contract/market'
import { act, screen, waitFor } from '@testing-library/react'
import { beforeAll, beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { ME, partialEvent, readyOf } from '../../../core/realtime/fixtures'
import { api } from '../../../core/server/api'
import { applyPlatformConfig } from '../../../core/server/platformConfig'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces, i18n } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { canAppeal, ledgerAmount, ledgerLabel } from './ledger'
import { WalletChip } from './WalletChip'
import { WalletUpdateHost } from './WalletUpdateHost'

/**
 * Set anew before each test, so `serverHas` must not be called before `beforeEach` has run.
 */
let get: MockInstance<typeof api.get>

/**
 * The async `act` lets the state updates that follow the event settle before the next assertion.
 */
const tell = (event: string, data: unknown) => act(async () => handleDispatch(...partialEvent(event, data)))
/**
 * Each GET gets this same answer, whatever its path.
 */
const serverHas = (balance: number) => get.mockResolvedValue({ balance, pending: 0 } as never)

beforeAll(() => ensureNamespaces(['market']))
// The cache is emptied first, so that no test starts with the wallet another one has read.
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  get = vi.spyOn(api, 'get')
  serverHas(100)
})

test('the balance follows the platform, also after a lost connection, and the last earning is shown', async () => {
  await tell('READY', readyOf())
  await openApp(
    <>
      <WalletChip />
      <WalletUpdateHost />
    </>,
  )
  const shows = (balance: string) => screen.findByRole('button', { name: `Cüzdanı aç · ${balance} ZEL` })
  await shows('100')
  // The public settings come later than the first earning.
  await tell('WALLET_UPDATE', { balance: 1105, pending: 0, earned: { amount: 5, ruleCode: 'message_appreciated' } })
  // The answer must change before the settings arrive, because they make the host read the wallet
  // again and the old 100 could overwrite 1105.
  serverHas(1105)
  await act(async () => applyPlatformConfig({ economy: { audience: 'everyone' } }))
  await shows('1.105')
  screen.getByText('Beğenilen mesaj')
  await tell('WALLET_UPDATE', { balance: 1115, pending: 0, earned: { amount: 10, ruleCode: 'new_rule' } })
  screen.getByText('+10 ZEL')
  expect(screen.queryByText('+5 ZEL')).toBeNull()

  // Another device has spent it while the connection was down.
  serverHas(15)
  // A second READY stands for the reconnect: no WALLET_UPDATE tells of the 15, so only a new read
  // can show it.
  await tell('READY', readyOf())
  await shows('15')

  const { settings } = readyOf()
  await tell('USER_SETTINGS_UPDATE', { ...settings, notifications: { ...settings.notifications, zelToasts: false } })
  await tell('WALLET_UPDATE', { balance: 22, pending: 0, earned: { amount: 7 } })
  await shows('22')
  await waitFor(() => expect(screen.queryByText('+7 ZEL')).toBeNull())
})

/**
 * By default an EARN entry without a rule that changes nothing, so each case names just the fields
 * that matter to it.
 */
const entryOf = (fields: Partial<LedgerEntry>): LedgerEntry => ({
  id: '1',
  type: 'EARN',
  ruleCode: null,
  amount: 0,
  pendingAmount: 0,
  createdAt: '2026-12-01T10:00:00.000Z',
  ...fields,
})

// Columns are the fields, the label, the amount and whether an appeal is offered. The unknown rule
// `unheard_of` falls back to the label of its type, and a pending amount shows only because the
// amount is 0.
test.each<[Partial<LedgerEntry>, string, string, boolean]>([
  [{ ruleCode: 'streak_7', amount: 20 }, '7 günlük seri', '+20 ZEL', false],
  [{ ruleCode: 'unheard_of' as never, amount: 1 }, 'Kazanım', '+1 ZEL', false],
  [{ pendingAmount: 50 }, 'Kazanım', '+50 ZEL beklemede', false],
  [{ type: 'SPEND', amount: -120 }, 'Harcama', '-120 ZEL', false],
  [{ type: 'CLAWBACK', pendingAmount: -50 }, 'Geri alındı', '-50 ZEL beklemede', true],
  [{ type: 'ADMIN_ADJUST', amount: -30 }, 'Düzeltme', '-30 ZEL', true],
  [{ type: 'ADMIN_ADJUST', amount: 30 }, 'Düzeltme', '+30 ZEL', false],
])('the history describes %j', (fields, label, amount, appeal) => {
  const entry = entryOf(fields)
  const t = i18n.getFixedT('tr', 'market')
  expect([ledgerLabel(t, entry), ledgerAmount(t, entry), canAppeal(entry)]).toEqual([label, amount, appeal])
})
