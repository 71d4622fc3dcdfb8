/** The system's notifications, the unread badge and the call for attention. */
import { join } from 'node:path'
import type { DesktopNotification } from '@kelva/shared/desktopBridge'
import { app, type NativeImage, Notification, nativeImage, net } from 'electron'
import { IPC } from '../ipc'
import type { DesktopContext } from './context'
import { log } from './log'
import { strings } from './strings'
import { countText, isMuted } from './trayMenu'

const MAX_TITLE = 200
const MAX_BODY = 500
const MAX_REPLY = 2000
/** The page remembers the same number. */
const MAX_LIVE = 50
const ICON_PX = 96
const ICON_TIMEOUT_MS = 2500
const MAX_ICON_BYTES = 2 * 1024 * 1024
const ICON_TYPES = /^image\/(?:png|jpeg|jpg|webp|gif)/

/** On the screen or in the system's list, by the page's id. Without a reference the runtime would drop them. */
const live = new Map<string, { shown: Notification; tag: string | undefined }>()
/** The last one that the page has sent under each tag, whether its picture is there or not. */
const newest = new Map<string, string>()

function forget(id: string, tag: string | undefined) {
  live.delete(id)
  if (tag !== undefined && newest.get(tag) === id) newest.delete(tag)
}

/** Never fails; null leads to the built-in icon. */
async function loadIcon(address: string | null): Promise<NativeImage | null> {
  if (!address || !/^https?:\/\//i.test(address)) return null
  try {
    const answer = await net.fetch(address, { credentials: 'omit', signal: AbortSignal.timeout(ICON_TIMEOUT_MS) })
    if (!answer.ok || !ICON_TYPES.test(answer.headers.get('content-type') ?? '')) return null
    const image = nativeImage.createFromBuffer(await readUpTo(answer, MAX_ICON_BYTES))
    return image.isEmpty() ? null : image.resize({ width: ICON_PX, height: ICON_PX, quality: 'good' })
  } catch {
    return null
  }
}

/** Stops reading where the limit is passed. */
async function readUpTo({ body }: Response, limit: number): Promise<Buffer> {
  const parts: Uint8Array[] = []
  let size = 0
  for await (const part of body ?? []) {
    size += part.length
    if (size > limit) throw new Error('too large')
    parts.push(part)
  }
  return Buffer.concat(parts)
}

function closeTagged(tag: string) {
  for (const [id, other] of live) {
    if (other.tag !== tag) continue
    live.delete(id)
    other.shown.close()
  }
}

/** Removes the notifications that the system still shows or lists, and those whose picture is still loading. */
export function closeNotifications() {
  const all = [...live.values()]
  live.clear()
  newest.clear()
  for (const { shown } of all) shown.close()
}

export async function showNotification(ctx: DesktopContext, notification: DesktopNotification): Promise<void> {
  const { id, title, body = '', icon, tag, silent, replyTo } = notification
  const muted = () => isMuted(ctx.tray, Date.now())
  if (!Notification.isSupported() || muted()) return

  if (tag !== undefined) newest.set(tag, id)
  const picture = (await loadIcon(icon)) ?? nativeImage.createFromPath(join(ctx.paths.icons, 'icon-256.png'))
  // Meanwhile a newer one may have come under the same tag, or the person has muted all.
  if (tag !== undefined && newest.get(tag) !== id) return
  if (muted()) return forget(id, tag)
  if (tag !== undefined) closeTagged(tag)

  const texts = strings(ctx.locale)
  const shown = new Notification({
    title: title.slice(0, MAX_TITLE) || texts.notificationFallbackTitle,
    body: body.slice(0, MAX_BODY),
    icon: picture,
    silent: silent === true,
    ...(ctx.platform === 'darwin' && replyTo && { hasReply: true, replyPlaceholder: texts.replyPlaceholder }),
  })
  const done = () => forget(id, tag)
  shown.on('click', () => {
    ctx.showMain()
    ctx.send(IPC.notifyClick, id)
    done()
  })
  shown.on('reply', ({ reply }) => {
    const text = reply.trim().slice(0, MAX_REPLY)
    if (text) ctx.send(IPC.notifyReply, { id, text })
    done()
  })
  // One that has only timed out waits in the system's list, and can still be clicked there.
  shown.on('close', ({ reason }) => {
    if (reason !== 'timedOut') done()
  })
  shown.on('failed', (_event, error) => {
    log.warn(`notification failed: ${error}`)
    done()
  })
  live.set(id, { shown, tag })
  const [oldest] = live
  if (oldest && live.size > MAX_LIVE) forget(oldest[0], oldest[1].tag)
  shown.show()
}

/** `overlay` is the drawn count for the Windows taskbar, as a picture's data address. */
export function setBadge(ctx: DesktopContext, count: number, overlay: string | null) {
  const unread = Math.max(0, Math.trunc(count) || 0)
  const text = unread > 0 ? countText(unread) : ''
  if (ctx.platform === 'win32') ctx.main?.setOverlayIcon(unread > 0 ? badgePicture(overlay) : null, text)
  else if (ctx.platform === 'darwin') app.dock?.setBadge(text)
  else app.setBadgeCount(unread)

  if (unread === ctx.tray.unread) return
  ctx.tray = { ...ctx.tray, unread }
  ctx.events.emit('tray', ctx.tray)
}

function badgePicture(address: string | null): NativeImage | null {
  if (!address?.startsWith('data:image/png;base64,')) return null
  const image = nativeImage.createFromDataURL(address)
  return image.isEmpty() ? null : image
}

/** The main window stops it when it gets the focus. */
export function flash(ctx: DesktopContext) {
  if (!ctx.main || ctx.main.isFocused() || isMuted(ctx.tray, Date.now())) return
  if (ctx.platform === 'darwin') app.dock?.bounce('informational')
  else ctx.main.flashFrame(true)
}
