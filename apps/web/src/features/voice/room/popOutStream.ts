import type { Snowflake } from '@kelva/contract/records'
import { selectMedia, useVoiceSessionStore } from '../../../core/voice/session'
import { voiceControllerIfLoaded } from '../runtime'

const SIZE = { width: 640, height: 360 }

interface FloatingWindows {
  documentPictureInPicture?: { requestWindow(size: typeof SIZE): Promise<Window> }
}

/** Shows a stream in its own window above all others. False when the browser does not support it. */
export async function popOutStream(userId: Snowflake, video: HTMLVideoElement | null): Promise<boolean> {
  if (await openWindow(userId)) return true
  if (!video || !document.pictureInPictureEnabled) return false
  try {
    await video.requestPictureInPicture()
    return true
  } catch {
    return false
  }
}

async function openWindow(userId: Snowflake): Promise<boolean> {
  const windows = (window as FloatingWindows).documentPictureInPicture
  if (!windows || !voiceControllerIfLoaded()) return false
  let floating: Window | undefined
  try {
    floating = await windows.requestWindow(SIZE)
    // It may have ended while the window opened.
    if (selectMedia(userId)(useVoiceSessionStore.getState()).screen) fill(floating, userId)
    else floating.close()
    return true
  } catch {
    // An empty window would cover the stream's other view.
    floating?.close()
    return false
  }
}

function fill(floating: Window, userId: Snowflake): void {
  const { document: page } = floating
  page.title = 'KELVA'
  page.body.style.cssText =
    'display:flex;align-items:center;justify-content:center;height:100vh;margin:0;overflow:hidden;background:#000'
  const video = page.createElement('video')
  Object.assign(video, { muted: true, autoplay: true, playsInline: true })
  video.style.cssText = 'width:100%;height:100%;object-fit:contain'
  page.body.append(video)

  const stream = () => selectMedia(userId)(useVoiceSessionStore.getState())
  const attach = () => voiceControllerIfLoaded()?.attachVideo(userId, 'screen', video)
  let track = stream().screenTrack
  let detach = attach()
  const stopFollowing = useVoiceSessionStore.subscribe(() => {
    const { screen, screenTrack } = stream()
    if (!screen) return floating.close()
    if (screenTrack === track) return
    track = screenTrack
    detach?.()
    detach = attach()
  })
  floating.addEventListener(
    'pagehide',
    () => {
      stopFollowing()
      detach?.()
    },
    { once: true },
  )
}
