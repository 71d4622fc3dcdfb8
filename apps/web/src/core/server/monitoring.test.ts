/*
 * Checks the path of an error from the page to the monitoring service: early errors wait in a
 * queue, go to the client once it has started, and are dropped when no service is configured.
 * Configuration and client are passed in as functions, so nothing real is loaded. The last test
 * checks what is removed from a report before it leaves.
 */
import type { BrowserOptions, ErrorEvent as Report } from '@sentry/browser'
import { beforeEach, expect, test, vi } from 'vitest'

// The queue, the client and the decision to give up live in the module, so each test imports a
// fresh one.
beforeEach(() => vi.resetModules())

const config = { dsn: 'https://key@monitoring.test/1', environment: 'test' }
const raise = (error: unknown) => window.dispatchEvent(new ErrorEvent('error', { error }))

test('the first ten early errors are sent in order once monitoring runs', async () => {
  const { captureEarlyErrors, reportError, startErrorMonitoring } = await import('./monitoring')
  const client = { init: vi.fn((_: BrowserOptions) => {}), captureException: vi.fn() }
  captureEarlyErrors()
  // The queue holds ten errors, so 11 and 12 are dropped and the earliest are kept.
  for (let number = 1; number <= 12; number++) raise(number)
  await expect(
    startErrorMonitoring(
      true,
      async () => config,
      async () => client,
    ),
  ).resolves.toBe(true)
  reportError('later')
  // The early listeners are gone by now. A real client listens for itself, so catching this here
  // too would report it twice.
  raise('left to the client')
  expect(client.captureException.mock.calls.flat()).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 'later'])
  expect(client.init.mock.calls[0]![0]).toMatchObject({ dsn: config.dsn, release: 'test' })
})

test('without a configured service nothing is loaded and nothing kept', async () => {
  const { reportError, startErrorMonitoring, fetchMonitoringConfig } = await import('./monitoring')
  const load = vi.fn()
  // The configuration has no dsn, which counts as monitoring being off.
  vi.stubGlobal('fetch', async () => Response.json({ monitoring: { environment: 'test' } }))
  await expect(startErrorMonitoring(true, fetchMonitoringConfig, load)).resolves.toBe(false)
  expect(() => reportError(new Error('x'))).not.toThrow()
  expect(load).not.toHaveBeenCalled()
})

test('reports leave without anything that could identify or sign in a person', async () => {
  const { scrubErrorEvent } = await import('./scrubReports')
  // Each kind of value that must go appears next to one that may stay, such as the username beside
  // the id. The label in the last message contains quotes and a bracket of its own, so cutting at
  // the first closing bracket would leave a part of it behind.
  const report = {
    type: undefined,
    request: {
      url: 'https://kelva.test/reset?token=secret#part',
      query_string: 'token=secret',
      cookies: { session: 'secret' },
      data: 'secret',
      headers: {
        Authorization: 'secret',
        'X-Refresh-Token': 'secret',
        'Content-Type': 'text/html',
        Referer: 'https://kelva.test/reset?token=secret',
      },
    },
    user: { id: '1', username: 'secret', email: 'secret' },
    breadcrumbs: [
      { data: { from: '/reset?token=secret', to: '/u/secret#secret', status: 200 } },
      { data: { url: 'https://kelva.test/api/v1/users/username/secret/profile?secret' } },
      { data: { from: '/invite/secret', to: 'https://kelva.test/api/v1/invites/secret/accept' } },
      { message: 'li[title="secret"] > button.row[aria-label="secret "x"] y"][type="button"] > img[alt="secret"]' },
    ],
  } satisfies Report
  // Names and invite codes in paths become placeholders, which keeps the route readable. toEqual
  // treats a field set to undefined like a missing one.
  expect(scrubErrorEvent(report)).toEqual({
    type: undefined,
    request: {
      url: 'https://kelva.test/reset',
      headers: { 'Content-Type': 'text/html', Referer: 'https://kelva.test/reset' },
    },
    user: { id: '1' },
    breadcrumbs: [
      { data: { from: '/reset', to: '/u/:username', status: 200 } },
      { data: { url: 'https://kelva.test/api/v1/users/username/:username/profile' } },
      { data: { from: '/invite/:code', to: 'https://kelva.test/api/v1/invites/:code/accept' } },
      { message: 'li > button.row[type="button"] > img' },
    ],
  })
})
