/*
 * Exercises the report dialog inside the test app, with `api.post` replaced by a spy, and checks
 * the request body builder directly. Each test starts from a session and a `READY` event that puts
 * community 5, named Kuzey, into the gateway store. The dialog tests then act as a user would,
 * finding controls by role and by their Turkish texts.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import type { ReportTarget } from '../../../core/frame/shellStores'
import { handleDispatch } from '../../../core/gateway/gateway'
import { communityOf, ME, memberOf, readyOf, userOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { ReportModal } from './ReportModal'
import { buildReportBody } from './reportRequest'

// The tests look for translated texts, so the namespaces have to be loaded before the first
// render.
beforeAll(() => ensureNamespaces(['moderation', 'community', 'chat']))
beforeEach(() => {
  applySession({ accessToken: 'token', user: ME })
  const member = memberOf('5', ME)
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { name: 'Kuzey', member })] }))
})

/**
 * The `communityId` matches the community from `READY`; that is how the dialog can name Kuzey as
 * the reader.
 */
const person: ReportTarget = { kind: 'user', user: userOf('7', { displayName: 'Can' }), communityId: '5' }
const choose = (name: RegExp) => userEvent.click(screen.getByRole('radio', { name }))
const submit = () => userEvent.click(screen.getByRole('button', { name: 'Bildir' }))

/**
 * Waits for the dialog before returning, so the helpers above can query its controls at once.
 */
async function open() {
  const onClose = vi.fn()
  await openApp(<ReportModal target={person} onClose={onClose} />)
  await screen.findByRole('dialog')
  return onClose
}

test('a report needs a reason, which also determines who reads it', async () => {
  const post = vi.spyOn(api, 'post').mockResolvedValue({ id: '9', existing: false, queue: 'platform' })
  const onClose = await open()
  await submit()
  expect((await screen.findByRole('alert')).textContent).toBe('Bir sebep seç.')
  expect(post).not.toHaveBeenCalled()

  // Any valid reason clears the alert, since the error is shown only while no reason is chosen.
  await choose(/^Spam/)
  expect(screen.queryByRole('alert')).toBeNull()
  screen.getByText('Bu topluluğun moderatörleri inceler (Kuzey).')
  await choose(/^Çocuk güvenliği/)
  screen.getByText('KELVA ekibi inceler.')
  screen.getByText(/^Bu bildirim doğrudan KELVA güvenlik ekibine gider/)

  await userEvent.type(screen.getByRole('textbox'), '  acil ')
  await submit()
  // The details arrive trimmed, `'  acil '` becoming `'acil'`. The community is sent along even
  // though this reason goes to the platform's team.
  const sent = { targetType: 'USER', targetId: '7', communityId: '5', reason: 'CHILD_SAFETY', details: 'acil' }
  expect(post).toHaveBeenCalledExactlyOnceWith('/reports', sent)
  await screen.findByText('Bildirimin KELVA ekibine iletildi.')
  expect(onClose).toHaveBeenCalledOnce()
})

test('a refusal is explained and keeps the typed text; an earlier report does not count as a new one', async () => {
  // The 90 seconds of waiting are rounded up to whole minutes: 90 / 60 = 1.5, so the text says 2.
  // The rejection applies to one call, which leaves room for the second reply below.
  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(429, 'RATE_LIMITED', '', {}, 90))
  const onClose = await open()
  await choose(/^Taciz/)
  await userEvent.type(screen.getByRole('textbox'), 'her gün')
  await submit()
  await screen.findByText('Çok fazla bildirim gönderdin. 2 dakika sonra tekrar dene.')
  expect(onClose).not.toHaveBeenCalled()
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('her gün')

  // The earlier refusal was an answer, not a lost one, so `existing: true` now means a report from
  // before and gives the "already reported" toast.
  post.mockResolvedValue({ id: '9', existing: true, queue: 'community' })
  await submit()
  await screen.findByText('Bunu zaten bildirmiştin.')
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce())
})

test('a person can be reported to a community only if they were met there', () => {
  // With a null community the key must be absent from the body, not present with an empty value.
  const target: ReportTarget = { kind: 'user', user: { id: '7' }, communityId: null }
  expect(buildReportBody(target, 'SPAM', '')).not.toHaveProperty('communityId')
  const community: ReportTarget = { kind: 'community', community: { id: '5', name: 'Kuzey' } }
  expect(buildReportBody(community, 'OTHER', '')).toMatchObject({ targetType: 'COMMUNITY', targetId: '5' })
})
