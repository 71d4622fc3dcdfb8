/*
 * Drives the rule editor through the rendered page: typing, saving, discarding, and rule updates
 * that arrive while a draft is open. Requests are replaced by spies on `api`, and where a request
 * has to stay open for a while, the test settles its promise by hand. Before each test the query
 * cache is emptied and a session with community 5 is set up. Tests of a stored rule render
 * `Stored`, so that a gateway event can change the rule under the open editor.
 */
import type { AutoModRule } from '@kelva/contract/moderation'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { channelOf, communityOf, ME, readyOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { AutoModRuleEditor } from './AutoModRuleEditor'
import { useAutoModRules } from './api'
import { useSafetyGatewayEvents } from './realtime'

const stored: AutoModRule = {
  id: '9',
  communityId: '5',
  name: 'Satış',
  trigger: 'KEYWORD',
  metadata: { keywords: ['bedava'] },
  actions: [{ type: 'BLOCK_MESSAGE' }],
  exemptRoles: [],
  exemptChannels: [],
  enabled: true,
}

// Fields and buttons are found by their translated labels, so the texts have to be loaded before
// anything is rendered.
beforeAll(() => ensureNamespaces(['safety', 'communitySettings', 'community']))
beforeEach(() => {
  // Otherwise a rule fetched by an earlier test could be served from the cache in place of the one
  // mocked next.
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { channels: [channelOf('5', '51')] })] }))
})

const onClose = vi.fn()

/** As in the safety section: the rule follows the cache. */
function Stored() {
  useSafetyGatewayEvents('5', () => {})
  // Undefined until the mocked request has answered, and nothing is rendered until then; the tests
  // therefore begin with `findByRole`.
  const rule = useAutoModRules('5').data?.[0]
  return rule && <AutoModRuleEditor communityId="5" rule={rule} onClose={onClose} />
}

const field = (name: string) => screen.getByRole<HTMLInputElement>('textbox', { name })
/**
 * Finds the button of the unsaved bar. The submit button within the form is hidden, and queries by
 * role skip hidden elements.
 */
const save = () => userEvent.click(screen.getByRole('button', { name: 'Kaydet' }))

test('a new rule shows missing fields only when it is saved, and is locked while it is being created', async () => {
  await openApp(<AutoModRuleEditor communityId="5" rule={null} onClose={onClose} />)
  expect(document.activeElement?.textContent).toBe('Yeni AutoMod kuralı')
  await userEvent.click(screen.getByRole('radio', { name: /^Bağlantılar/ }))
  // A name that nobody has typed follows the chosen trigger. After the "!" below it counts as the
  // user's own, and the next change of trigger leaves it alone.
  expect(field('Kural adı').value).toBe('Bağlantı filtresi')
  await userEvent.type(field('Alan adları'), 'HTTPS://www.Evil.com/a?b#c ')
  screen.getByRole('button', { name: 'evil.com öğesini kaldır' })
  await userEvent.type(field('Kural adı'), '!')
  await userEvent.click(screen.getByRole('radio', { name: /^Anahtar kelime/ }))
  expect(field('Kural adı').value).toBe('Bağlantı filtresi!')
  expect(screen.queryByRole('alert')).toBeNull()
  await save()
  await screen.findByText('En az bir anahtar kelime veya düzenli ifade ekle.')
  await waitFor(() => expect(document.activeElement).toBe(field('Anahtar kelimeler')))

  // Types into whatever has the focus, so it relies on the wait above.
  await userEvent.keyboard('bedava{Enter}')
  // Replaced by the promise's own resolver below. Until `finish` is called the request stays open,
  // which allows the locked form to be checked.
  let finish = (_: AutoModRule) => {}
  const post = vi.spyOn(api, 'post').mockReturnValue(
    new Promise((resolve) => {
      finish = resolve as typeof finish
    }),
  )
  // Saves with Enter in a text field, which goes through the form's submit event and not through
  // the bar.
  await userEvent.type(field('Kural adı'), '{Enter}')
  expect(post.mock.calls[0]?.[1]).toMatchObject({ trigger: 'KEYWORD', metadata: { keywords: ['bedava'] } })
  expect(field('Kural adı').closest('fieldset')?.disabled).toBe(true)
  // `act` lets the updates that follow the answer finish before `onClose` is checked; the 9 is the
  // id of `stored`.
  await act(async () => finish(stored))
  expect(onClose).toHaveBeenCalledWith('9')
})

test('when two managers edit one rule, lists are merged, and refused fields are marked until the next input', async () => {
  vi.spyOn(api, 'get').mockResolvedValue([stored])
  await openApp(<Stored />)
  await userEvent.type(await screen.findByRole('textbox', { name: 'Anahtar kelimeler' }), 'ucuz{Enter}')
  const theirs = { ...stored, name: 'Reklam', metadata: { keywords: ['bedava', 'indirim'] } }
  act(() => handleDispatch('AUTOMOD_RULE_UPDATE', theirs))
  // The draft did not touch the name, so the new one is taken over. Waiting for it also makes sure
  // that the update has arrived before saving.
  await screen.findByRole('heading', { name: 'Kuralı düzenle — Reklam' })

  // The index refers to the list as it was sent: position 1 of "bedava", "ucuz", "indirim" is
  // "ucuz", which the message below has to name.
  const issues = [{ path: 'metadata/keywords/1', message: 'en fazla 60' }]
  const patch = vi
    .spyOn(api, 'patch')
    .mockRejectedValueOnce(new ApiError(400, 'VALIDATION_ERROR', 'Olmadı.', issues as never))
  await save()
  // Both sides started from "bedava"; one added "ucuz", the other "indirim", and the merged list
  // keeps both. The name is not sent, as it was not edited here.
  expect(patch.mock.calls[0]?.[1]).toEqual({ metadata: { keywords: ['bedava', 'ucuz', 'indirim'] } })
  await screen.findByText('“ucuz” çok uzun (en fazla 60 karakter).')
  // Typing in another field is enough to take the marks away.
  await userEvent.type(field('Kural adı'), 'lar')
  expect(screen.queryByText(/çok uzun/)).toBeNull()
  expect(screen.queryByText(/düzelt/)).toBeNull()
})

test('a refusal that comes late is reported, and does not move the focus of a user who types on', async () => {
  vi.spyOn(api, 'get').mockResolvedValue([stored])
  await openApp(<Stored />)
  await userEvent.type(await screen.findByRole('textbox', { name: 'Kural adı' }), '!')
  let refuse = (_: unknown) => {}
  vi.spyOn(api, 'patch').mockReturnValue(
    new Promise((_, reject) => {
      refuse = reject
    }),
  )
  await save()
  const message = field('Yazana gösterilecek mesaj')
  // The form of a stored rule stays usable while it is being saved, so the focus is in this field
  // when the refusal comes.
  await userEvent.type(message, 'Reklam')
  await act(async () => refuse(new ApiError(400, 'VALIDATION_ERROR', 'Olmadı.', { field: 'name' })))
  await screen.findByText('Olmadı.')
  expect(document.activeElement).toBe(message)
  // The refusal names the field `name`, but that must not be shown as if the name were empty.
  expect(screen.queryByText('Kurala bir ad ver.')).toBeNull()
})

test('an own duration stays as it was typed', async () => {
  vi.spyOn(api, 'get').mockResolvedValue([{ ...stored, actions: [{ type: 'TIMEOUT', durationSec: 7200 }] }])
  const patch = vi.spyOn(api, 'patch').mockResolvedValue(stored)
  await openApp(<Stored />)
  const minutes = await screen.findByRole<HTMLInputElement>('spinbutton', { name: 'Dakika' })
  // 7200 seconds are 120 minutes.
  expect(minutes.value).toBe('120')
  await userEvent.clear(minutes)
  await screen.findByText('Süre 1 dakika ile 28 gün arasında olmalı.')
  await userEvent.type(minutes, '0.001')
  // A value below the allowed range must stay in the field, or nobody could type on from "0.0" to
  // a longer number.
  expect(minutes.value).toBe('0.001')
  await userEvent.clear(minutes)
  await userEvent.type(minutes, '90.5')
  await save()
  // 90.5 minutes times 60 are 5430 seconds.
  expect(patch.mock.calls[0]?.[1]).toEqual({ actions: [{ type: 'TIMEOUT', durationSec: 5430 }] })
})

test('a refused entry counts as unsaved: saving focuses it, and discarding the edits empties its field', async () => {
  vi.spyOn(api, 'get').mockResolvedValue([stored])
  // The spy may still hold calls from earlier tests, which would upset the check that nothing was
  // sent.
  const patch = vi.spyOn(api, 'patch').mockClear()
  await openApp(<Stored />)
  const patterns = await screen.findByRole('textbox', { name: 'Düzenli ifadeler' })
  // In `userEvent.type` a doubled bracket stands for one, so the field receives "([a", which is no
  // valid expression.
  await userEvent.type(patterns, '([[a{Enter}')
  await save()
  expect(document.activeElement).toBe(patterns)
  expect(patch).not.toHaveBeenCalled()
  await userEvent.click(screen.getByRole('button', { name: 'Sıfırla' }))
  expect(field('Düzenli ifadeler').value).toBe('')
  // The save button belongs to the unsaved bar, so its absence shows that nothing counts as
  // unsaved any more.
  expect(screen.queryByRole('button', { name: 'Kaydet' })).toBeNull()
})
