/*
 * Renders the health details through the app with one made-up report and compares the Turkish text
 * on screen. The report mixes good and bad values, so missing times, failed checks, number formats
 * and the red mark of a failed count are covered by a single render. Panels are found by their
 * accessible names, so a renamed title breaks the lookup.
 */
import type { SystemHealth } from '@kelva/contract/staff/overview'
import { screen, within } from '@testing-library/react'
import { beforeAll, expect, test } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SystemHealthDetails } from './SystemHealthDetails'

/**
 * 86,399 seconds is one second short of a day, so the uptime must round down to 23 hours.
 * 1,572,864 bytes is 1.5 × 1024 × 1024, shown as 1,5 MB.
 */
const health: SystemHealth = {
  generatedAt: '2027-01-01T12:00:00Z',
  api: { release: null, environment: 'test', node: 'v20', uptimeSec: 86_399, gatewaySessions: 1200, modes: {} },
  database: { ok: false, latencyMs: null, sizeBytes: 1_572_864, migrations: 1234, latestMigration: '0042_reports' },
  kv: { ok: true, latencyMs: 2 },
  worker: { healthy: false, lastRollupAt: null },
  voice: { enabled: true, available: false },
  push: true,
  errorTracking: false,
  desktop: { latestVersion: null, minVersion: '1.0.0' },
  backups: { local: null, offsite: null },
  queues: [{ queue: 'mail', waiting: 1500, active: 1, delayed: 0, failed: 3 }],
}

// The expected strings are translations, so the texts must be loaded before the first render.
beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))

test('a service that does not answer is marked, wherever it is shown', async () => {
  await openApp(<SystemHealthDetails health={health} />)
  const textOf = (name: string) => screen.getByRole('region', { name }).textContent
  expect(textOf('Veritabanı')).toBe(
    'VeritabanıDurumYanıt yokBoyut1,5 MBUygulanan migration1.234Son migration0042_reports',
  )
  expect(textOf('API')).toContain('Çalışma süresi23 saat')
  expect(textOf('Servisler')).toContain('Ses / görüntü (LiveKit)Ulaşılamıyor')
  expect(textOf('Yedekler')).toBe('YedeklerGece yedeğiKayıt yokSite dışı kopyaKayıt yok')
  expect(screen.getByText('Gecikmede').closest('.is-warning')?.textContent).toContain('Henüz çalışmadı')
  // The header is a row too, so the last row is the only queue.
  const row = within(screen.getByRole('table')).getAllByRole('row').at(-1)!
  expect([...row.children].map((cell) => cell.textContent)).toEqual(['mail', '1.500', '1', '0', '3'])
  expect(within(row).getByText('3').className).toContain('danger')
})
