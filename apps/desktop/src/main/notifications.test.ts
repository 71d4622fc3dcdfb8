import { EventEmitter } from 'node:events'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DesktopContext } from './context'
import { closeNotifications, setBadge, showNotification } from './notifications'

interface Shown extends EventEmitter {
  options: { title: string; icon: string; hasReply?: boolean }
}
/**
 * Hoisted because vitest moves `vi.mock` above the other code, where an ordinary constant would
 * not exist yet.
 */
const system = vi.hoisted(() => ({
  shown: [] as unknown[],
  // Replaced by the tests; the mock looks it up on each call, so a new function takes effect at
  // once.
  fetch: async (_address: string): Promise<unknown> => null,
}))
const shown = system.shown as Shown[]

vi.mock('electron', async () => {
  const { EventEmitter } = await import('node:events')
  // `resize` yields 'fetched' and the file loader 'built-in', so the icon alone tells which way
  // was taken.
  const image = (bytes: { length: number }) => ({ isEmpty: () => bytes.length === 0, resize: () => 'fetched' })
  return {
    app: { setBadgeCount: vi.fn(), dock: { setBadge: vi.fn() } },
    nativeImage: { createFromPath: () => 'built-in', createFromBuffer: image },
    net: { fetch: (address: string) => system.fetch(address) },
    Notification: class extends EventEmitter {
      static isSupported = () => true
      constructor(readonly options: object) {
        super()
      }
      show() {
        system.shown.push(this)
      }
      close() {
        system.shown.splice(system.shown.indexOf(this), 1)
        // Carries no reason, so the module treats it as a real close, unlike 'timedOut'.
        this.emit('close', {})
      }
    },
  }
})

let ctx: DesktopContext
beforeEach(() => {
  // Emptied in place, since the mock holds the same array.
  shown.length = 0
  // On 'darwin' a notification may have a reply field, which the reply test needs.
  ctx = {
    platform: 'darwin',
    locale: 'en',
    paths: { icons: '' },
    tray: { notificationsMutedUntil: null, unread: 0 },
    events: new EventEmitter(),
    send: vi.fn(),
    showMain: vi.fn(),
  } as unknown as DesktopContext
})

const titles = () => shown.map(({ options }) => options.title)
const picture = (type = 'image/png', size = 10) =>
  new Response(new Uint8Array(size), { headers: { 'content-type': type } })

test('an older message whose picture comes late does not replace the newer one', async () => {
  // Holds the resolver of the pending request, so that the test decides when the picture arrives.
  let arrive = (_answer: Response) => {}
  system.fetch = () => new Promise((resolve) => (arrive = resolve))
  const icon = 'https://cdn.example/a.png'
  await showNotification(ctx, { id: 'a', title: 'Zero', icon: null, tag: 'room' })
  // The request starts before this call returns, so `arrive` already belongs to it. 'c' then takes
  // over the tag 'room', and 'b' finds itself outdated when its picture comes.
  const late = showNotification(ctx, { id: 'b', title: 'One', icon, tag: 'room' })
  await showNotification(ctx, { id: 'c', title: 'Two', icon: null, tag: 'room' })
  await showNotification(ctx, { id: 'd', title: 'Elsewhere', icon: null })
  arrive(picture())
  await late
  expect(titles()).toEqual(['Two', 'Elsewhere'])

  // 'e' is the newest under its tag, so only the second look at the mute stops it. 'Two' remains,
  // because the older one is closed after that look.
  const muted = showNotification(ctx, { id: 'e', title: 'Three', icon, tag: 'room' })
  ctx.tray = { ...ctx.tray, notificationsMutedUntil: -1 }
  arrive(picture())
  await muted
  expect(titles()).toEqual(['Two', 'Elsewhere'])
})

// The last row would get a valid picture if it were fetched, so 'built-in' shows that the address
// itself is refused. The one of 3 MiB fails while it is read, past the limit of 2 MiB.
test.each<[string, string, () => Response | Promise<never>, string]>([
  ['a picture', 'https://cdn.example/a', () => picture(), 'fetched'],
  ['a drawing that may hold scripts', 'https://cdn.example/a', () => picture('image/svg+xml'), 'built-in'],
  ['a picture of 3 MiB', 'https://cdn.example/a', () => picture('image/png', 3 * 1024 * 1024), 'built-in'],
  ['an error page', 'https://cdn.example/a', () => new Response('', { status: 404 }), 'built-in'],
  ['no answer', 'https://cdn.example/a', () => Promise.reject(new Error('timeout')), 'built-in'],
  ['a file of this computer', 'file:///etc/passwd', () => picture(), 'built-in'],
])('%s', async (_, icon, answer, used) => {
  system.fetch = async () => answer()
  await showNotification(ctx, { id: 'a', title: '', icon })
  // The empty title is replaced by the fallback text.
  expect(shown[0]?.options).toMatchObject({ title: 'KELVA', icon: used })
})

test('a notification that has moved to the system’s list still leads to its message', async () => {
  await showNotification(ctx, { id: 'a', title: 'Ece', icon: null, tag: 'room' })
  const [first] = shown
  first?.emit('close', { reason: 'timedOut' })
  first?.emit('click', {})
  expect(ctx.showMain).toHaveBeenCalled()
  expect(ctx.send).toHaveBeenCalledWith('kelva:notify:click', 'a')

  await showNotification(ctx, { id: 'b', title: 'Ece', icon: null, tag: 'room' })
  // 'b' has timed out but is still tracked, so 'c' closes it under the same tag. The first one was
  // forgotten on its click and therefore stays in the list.
  shown.at(-1)?.emit('close', { reason: 'timedOut' })
  await showNotification(ctx, { id: 'c', title: 'Ece again', icon: null, tag: 'room' })
  expect(titles()).toEqual(['Ece', 'Ece again'])
})

test('signing out removes the person’s notifications, also those that still wait for a picture', async () => {
  let arrive = (_answer: Response) => {}
  system.fetch = () => new Promise((resolve) => (arrive = resolve))
  await showNotification(ctx, { id: 'a', title: 'Ece', icon: null })
  const late = showNotification(ctx, { id: 'b', title: 'Can', icon: 'https://cdn.example/a.png', tag: 'room' })
  // Clears the record of the newest id under 'room', so 'b' no longer matches it when the picture
  // arrives and is not shown.
  closeNotifications()
  arrive(picture())
  await late
  expect(titles()).toEqual([])
})

test('an answer typed into a notification goes to the page, a blank one nowhere', async () => {
  await showNotification(ctx, { id: 'a', title: 'Ece', icon: null, replyTo: '7' })
  expect(shown[0]?.options.hasReply).toBe(true)
  // Trimmed to nothing, so no message is sent.
  shown[0]?.emit('reply', { reply: '  ' })
  expect(ctx.send).not.toHaveBeenCalled()
  shown[0]?.emit('reply', { reply: ' Merhaba ' })
  expect(ctx.send).toHaveBeenCalledWith('kelva:notify:reply', { id: 'a', text: 'Merhaba' })
})

// Fractions are cut off, and negative numbers and NaN become 0.
test.each([
  [7.9, 7],
  [-3, 0],
  [Number.NaN, 0],
])('a badge of %d counts as %d, and only a change is announced', (count, unread) => {
  const announced = vi.fn()
  ctx.events.on('tray', announced)
  setBadge(ctx, count, null)
  // Repeats the value already stored, so it adds no event. With 0 the first call changes nothing
  // either, as the tray starts at 0.
  setBadge(ctx, unread, null)
  expect(ctx.tray.unread).toBe(unread)
  expect(announced).toHaveBeenCalledTimes(unread === 0 ? 0 : 1)
})
