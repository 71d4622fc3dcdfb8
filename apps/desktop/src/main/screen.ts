/** Which screen or window the page may capture: the one that the person has chosen in the page's own picker. */
import type { ScreenSource } from '@kelva/shared/desktopBridge'
import { type DesktopCapturerSource, desktopCapturer, type NativeImage, type Session, type Streams } from 'electron'
import { IPC } from '../ipc'
import { type DesktopContext, isAppUrl } from './context'
import { log } from './log'

const SELECTION_TTL_MS = 60_000
const PICK_TIMEOUT_MS = 120_000
const THUMBNAIL = { width: 320, height: 180 }
const NO_THUMBNAIL = { width: 0, height: 0 }
const JPEG_QUALITY = 72
const TYPES: ('screen' | 'window')[] = ['screen', 'window']

export interface ScreenSelection {
  sourceId: string
  /** Adds what the computer plays. */
  audio: boolean
}

export interface ScreenShare {
  sources(): Promise<ScreenSource[]>
  select(selection: ScreenSelection): void
  cancel(): void
}

export function setupScreenShare(ctx: DesktopContext, session: Session): ScreenShare {
  const capturer = createCapturer(ctx.platform)
  /** A choice that was made before the page asked for its capture. */
  let pending: { selection: ScreenSelection; at: number } | null = null
  /** The one request that waits for a choice. */
  let waiting: ((selection: ScreenSelection | null) => void) | null = null

  function takePending(): ScreenSelection | null {
    const taken = pending
    pending = null
    return taken && Date.now() - taken.at < SELECTION_TTL_MS ? taken.selection : null
  }

  /** Gives the waiting request its choice, or refuses it with null. Returns whether one was waiting. */
  function settle(selection: ScreenSelection | null): boolean {
    const answer = waiting
    waiting = null
    answer?.(selection)
    return answer !== null
  }

  /** Asks the page to open its picker. */
  function askPage(): Promise<ScreenSelection | null> {
    settle(null)
    return new Promise((resolve) => {
      const timer = setTimeout(() => settle(null), PICK_TIMEOUT_MS)
      waiting = (selection) => {
        clearTimeout(timer)
        resolve(selection)
      }
      ctx.send(IPC.screenPick, null)
    })
  }

  async function streamsFor(audioRequested: boolean): Promise<Streams | null> {
    const selection = takePending() ?? (await askPage())
    if (!selection) return null
    const source = await capturer.find(selection.sourceId)
    if (!source) return null
    const withSound = selection.audio && audioRequested && ctx.platform === 'win32'
    return { video: { id: source.id, name: source.name }, ...(withSound && { audio: 'loopback' }) }
  }

  session.setDisplayMediaRequestHandler(
    async ({ securityOrigin, frame, audioRequested }, callback) => {
      try {
        const isOwn = isAppUrl(ctx, securityOrigin) || isAppUrl(ctx, frame?.url)
        callback(isOwn ? await streamsFor(audioRequested) : null)
      } catch (error) {
        log.warn('display media request failed', error)
        refuse(callback)
      }
    },
    { useSystemPicker: false },
  )

  return {
    sources: capturer.list,
    select(selection) {
      if (!settle(selection)) pending = { selection, at: Date.now() }
    },
    cancel() {
      pending = null
      capturer.forget()
      settle(null)
    },
  }
}

/** Refusing throws, too, if the page that made the request is gone by now. */
function refuse(callback: (streams: null) => void) {
  try {
    callback(null)
  } catch {}
}

/**
 * Under Wayland only the system's own picker gives access to screens, and every listing opens it. So one listing is
 * used while the page's picker is open, and for the capture that follows.
 */
const opensPicker = (platform: NodeJS.Platform) =>
  platform === 'linux' && process.env.XDG_SESSION_TYPE === 'wayland' && Boolean(process.env.WAYLAND_DISPLAY)

function createCapturer(platform: NodeJS.Platform) {
  const listsOnce = opensPicker(platform)
  let held: Promise<DesktopCapturerSource[]> | null = null

  const listFully = () => desktopCapturer.getSources({ types: TYPES, thumbnailSize: THUMBNAIL, fetchWindowIcons: true })

  return {
    async list(): Promise<ScreenSource[]> {
      if (!listsOnce) return (await listFully()).map(describe)
      held ??= listFully()
      return (await held).map(describe)
    },
    /** Lists without pictures, which take the longest. */
    async find(id: string): Promise<DesktopCapturerSource | undefined> {
      const listed = held
      held = null
      const sources = await (listed ?? desktopCapturer.getSources({ types: TYPES, thumbnailSize: NO_THUMBNAIL }))
      return sources.find((source) => source.id === id)
    },
    forget() {
      held = null
    },
  }
}

const describe = ({ id, name, thumbnail, appIcon }: DesktopCapturerSource): ScreenSource => ({
  id,
  name,
  kind: id.startsWith('screen:') ? 'screen' : 'window',
  thumbnail: thumbnail.isEmpty() ? '' : jpegAddress(thumbnail),
  // The types promise an icon; screens have none.
  appIcon: !appIcon || appIcon.isEmpty() ? null : appIcon.toDataURL(),
})

const jpegAddress = (image: NativeImage) => `data:image/jpeg;base64,${image.toJPEG(JPEG_QUALITY).toString('base64')}`
