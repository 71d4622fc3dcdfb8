/** What anybody may ask: the public configuration, error reports, feedback and animated pictures. */

import { FeedbackRequest } from '@kelva/contract/staff/requests'
import { z } from 'zod'
import { body, type Family, me, query, text } from '../http'
import { minVersionOf } from '../staff/releases'
import { platformConfig } from '../staff/settings'
import { readyAttachment } from './attachments'

/**
 * Each row is read by position as name, title, background colour and drawn words, so the order of
 * the four matters. The name serves both as the picture's id and as the middle part of its file
 * name.
 */
const GIFS = [
  ['selam', 'El sallayan kedi', '#7C5CFF', 'Selam!'],
  ['tebrikler', 'Konfeti', '#E0516A', 'Tebrikler!'],
  ['kahve', 'Kahve molası', '#B5654A', 'Mola'],
  ['gulen', 'Kahkaha', '#C9A227', 'Haha!'],
  ['tamam', 'Başparmak', '#3FA66B', 'Tamam'],
  ['uyku', 'İyi geceler', '#4A9FD8', 'Zzz'],
] as const

const OTHER_NAMES: Record<string, string> = { '127.0.0.1': 'localhost', localhost: '127.0.0.1' }

/** Served from this computer's other host name, the video site's script cannot reach the viewer's session or page. */
function playerUrl(here: string): string {
  // The leading slash makes the path start at the root of the host, so the path and query of the
  // request are dropped while its scheme and port stay.
  const url = new URL('/_cinema/youtube.html', here)
  url.hostname = OTHER_NAMES[url.hostname] ?? url.hostname
  return url.href
}

export const config: Family = (app, platform) => {
  app.get('/config/public', (c) => {
    const { staff } = platform.world
    const registration = staff.setting('registration')
    return c.json({
      ...platformConfig(platform.world),
      cinema: { youtube: platform.cinema.youtube, playerUrl: playerUrl(c.req.url) },
      monitoring: null,
      desktopMinVersion: minVersionOf(platform),
      registrationOpen: registration.open,
      registrationClosedMessage: registration.open ? null : registration.closedMessage,
      signupMinAge: staff.setting('signupAge').minAge,
      push: null,
      fcmPush: false,
      apnsPush: false,
      voice: { available: true },
      gifEnabled: staff.setting('features').gifs,
      feedback: staff.setting('feedback'),
    })
  })

  app.post('/monitoring/errors', (c) => c.body(null, 204))

  app.post('/feedback', async (c) => {
    const { user } = me(c)
    const { attachmentId = null, ...given } = await body(c, FeedbackRequest)
    // The returned attachment is not needed here. The call comes before the id is made, so a
    // refusal leaves no feedback behind.
    if (attachmentId) readyAttachment(platform, attachmentId, user.id)
    const { world } = platform
    const id = world.newId()
    const fields = { userId: user.id, attachmentId, status: 'NEW', createdAt: world.iso() } as const
    // The server's fields are spread last, so they win over anything of the same name in the
    // request.
    world.staff.feedback.set(id, { id, ...given, ...fields })
    return c.body(null, 204)
  })

  const gifs = (origin: string, words = '') =>
    GIFS.filter(([name, title]) =>
      `${name} ${title}`.toLocaleLowerCase('tr').includes(words.toLocaleLowerCase('tr')),
    ).map(([name, title]) => {
      // The file name must keep the form that the media route below compares with, or the listed
      // pictures would not be found.
      const url = `${origin}/api/v1/gifs/media/ornek.${name}.gif`
      return { id: name, title, previewUrl: url, width: 240, height: 180, url }
    })
  app.get('/gifs/trending', (c) => {
    me(c)
    return c.json({ gifs: gifs(new URL(c.req.url).origin) })
  })
  app.get('/gifs/search', (c) => {
    me(c)
    const { q } = query(c, z.object({ q: text(100, 1) }).loose())
    return c.json({ gifs: gifs(new URL(c.req.url).origin, q) })
  })
  // Drawn on request; browsers go by the content type, not by the name.
  app.get('/gifs/media/:name', (c) => {
    // An unknown name falls back to an empty array, which leaves the colour undefined and ends in
    // a 404. The requested name is only compared, so the drawing is built from the table's values
    // alone.
    const [, , color, words] = GIFS.find(([name]) => c.req.param('name') === `ornek.${name}.gif`) ?? []
    if (!color) return c.notFound()
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="180"><rect width="240" height="180" fill="${color}"/><text x="120" y="100" font-family="sans-serif" font-size="34" fill="#fff" text-anchor="middle">${words}<animate attributeName="opacity" values="1;0.3;1" dur="1.2s" repeatCount="indefinite"/></text></svg>`
    return c.body(picture, 200, { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=3600' })
  })
}
