/** The copy of their data that people may ask for once a day: prepared in the background, then there for a week. */
import { DAY_MS, WEEK_MS } from '@kelva/contract/durations'
import type { DataExport, IsoTime } from '@kelva/contract/records'
import { type Family, me, param } from '../http'
import { newSecret } from '../passwords'
import { tooFast, unknown } from '../refusals'
import type { Account } from '../state'
import { ownUserView } from '../views'

/**
 * Each account holds at most one export request, just its time and key, and every status is worked
 * out from that request's age when somebody looks. Asking stores a fresh request and starts two
 * timers, which only push the current record and send the mail. The file itself is put together
 * when the link is opened, so it holds the data of that moment.
 */
const QUEUED_MS = 2000
/**
 * Counted from the request too, not from the end of the queue.
 */
const READY_AFTER_MS = 12_000
const KEPT_MS = WEEK_MS

export const dataExport: Family = (app, platform) => {
  // Asked 5000 ms ago, a request is past 2000 but under 12,000, so it is RUNNING; at exactly
  // 12,000 it is READY.
  const view = ({ dataExport: asked }: Account): { export: DataExport | null; nextAllowedAt: IsoTime | null } => {
    if (!asked) return { export: null, nextAllowedAt: null }
    const iso = (after: number) => platform.world.iso(asked.requestedAt + after)
    const age = platform.now() - asked.requestedAt
    const status = age < QUEUED_MS ? 'QUEUED' : age < READY_AFTER_MS ? 'RUNNING' : age < KEPT_MS ? 'READY' : 'EXPIRED'
    const file = { url: `${platform.origin}/api/v1/data-exports/${asked.key}`, expiresAt: iso(KEPT_MS) }
    // Spreading `false` adds nothing, so the link and its expiry appear only while READY.
    return {
      export: { createdAt: iso(0), status, ...(status === 'READY' && file) },
      nextAllowedAt: iso(DAY_MS),
    }
  }

  app.get('/users/@me/data-export', (c) => c.json(view(me(c))))

  app.post('/users/@me/data-export', (c) => {
    const own = me(c)
    // Asked 23 hours ago, 3,600,000 ms remain, which are refused as 3600 seconds.
    const wait = own.dataExport ? own.dataExport.requestedAt + DAY_MS - platform.now() : 0
    if (wait > 0) throw tooFast(wait / 1000)
    // The new key replaces the old one, so an earlier link stops working.
    const asked = { requestedAt: platform.now(), key: newSecret() }
    own.dataExport = asked
    const { world } = platform
    const tell = (after: number, then?: () => void) =>
      setTimeout(() => {
        // A timer outlives a replaced world or request; comparing identities keeps it from
        // reporting on either.
        if (platform.world !== world || own.dataExport !== asked) return
        const { export: record } = view(own)
        if (record) platform.toUser(own.user.id, 'DATA_EXPORT_UPDATE', record)
        then?.()
      }, after).unref()
    tell(QUEUED_MS)
    tell(READY_AFTER_MS, () => platform.sendMail(own, 'data-export', '/api/v1/data-exports/', asked.key))
    return c.json(view(own).export)
  })

  // Opened from the page and from the e-mail: the address itself is the permission.
  app.get('/data-exports/:key', (c) => {
    const { world } = platform
    const own = [...world.accounts.values()].find((account) => account.dataExport?.key === param(c, 'key'))
    // An unknown key, an unfinished export and an expired one get the same refusal.
    if (!own || view(own).export?.status !== 'READY') throw unknown('ATTACHMENT')
    const messages = [...world.messages.values()].flat().filter(({ authorId }) => authorId === own.user.id)
    const files = [...world.attachments.values()].filter(({ ownerId }) => ownerId === own.user.id)
    const data = {
      account: ownUserView(own),
      settings: own.settings,
      messages: messages.map(({ id, channelId, content, createdAt }) => ({ id, channelId, content, createdAt })),
      files: files.map(({ id, filename, size }) => ({ id, filename, size })),
    }
    return c.body(JSON.stringify(data, null, 2), 200, {
      'content-type': 'application/json',
      'content-disposition': 'attachment; filename="kelva-verilerim.json"',
      'x-content-type-options': 'nosniff',
    })
  })
}
