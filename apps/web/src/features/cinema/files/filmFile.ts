/** What has to be known about a film file before it plays: its length, and whether others have the same file. */
import { isDesktopApp } from '../../../core/host/config'

const PROBE_LIMIT_MS = 15_000
const SAMPLE_BYTES = 2 * 1024 * 1024
/** Far beyond the end of any film. */
const FAR_AWAY_SECONDS = Number.MAX_SAFE_INTEGER

/** The types in the file picker. The desktop host plays more than browsers do. */
export const videoFileAccept = isDesktopApp
  ? '.mp4,.m4v,.webm,.mov,.mkv,video/*'
  : '.mp4,.m4v,.webm,.mov,video/mp4,video/webm,video/quicktime'

/** Rejects with the message `unsupported` or `unreadable`. */
export function probeFileDuration(url: string): Promise<number> {
  const video = document.createElement('video')
  video.preload = 'metadata'
  video.muted = true
  let limit: ReturnType<typeof setTimeout>
  return new Promise<number>((resolve, reject) => {
    const take = () => {
      const { duration } = video
      const isKnown = Number.isFinite(duration) && duration > 0 && video.readyState > 0
      if (isKnown) resolve(Math.round(duration * 1000))
      return isKnown
    }
    video.onloadedmetadata = () => {
      // Videos recorded by a browser do not store their length; it finds out when it seeks to the end.
      if (!take()) video.currentTime = FAR_AWAY_SECONDS
    }
    video.ondurationchange = take
    video.onerror = () => reject(new Error('unsupported'))
    limit = setTimeout(() => reject(new Error('unreadable')), PROBE_LIMIT_MS)
    video.src = url
  }).finally(() => {
    clearTimeout(limit)
    video.onloadedmetadata = video.ondurationchange = video.onerror = null
    // Releases the file.
    video.removeAttribute('src')
    video.load()
  })
}

/** A digest of the file's beginning and end, so that it is quick for films of many gigabytes too. */
export async function fileFingerprint(file: Blob): Promise<string> {
  const sample =
    file.size <= 2 * SAMPLE_BYTES ? file : new Blob([file.slice(0, SAMPLE_BYTES), file.slice(-SAMPLE_BYTES)])
  const digest = await crypto.subtle.digest('SHA-256', await sample.arrayBuffer())
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
}
