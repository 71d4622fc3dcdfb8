/** Which files of a message are shown in it, and from where. */

import type { Attachment, MessageEmbed } from '@kelva/contract/records'

const VIEW_WIDTH = 1280
const THUMBNAIL_WIDTH = 480

/** An SVG can hold scripts; it is offered as a file. */
export const isInlineImage = ({ contentType }: Attachment) =>
  contentType.startsWith('image/') && contentType !== 'image/svg+xml'
export const isVideo = ({ contentType }: Attachment) => contentType.startsWith('video/')
export const isAudio = ({ contentType }: Attachment) => contentType.startsWith('audio/')
export const isReady = ({ status }: Attachment) => status === 'READY'
/** Opens in the media viewer. */
export const isViewable = (attachment: Attachment) =>
  isReady(attachment) && (isInlineImage(attachment) || isVideo(attachment))

/** The address of a picture in about the wanted width. */
export function attachmentVariantUrl(
  { variants = {}, url }: Pick<Attachment, 'variants' | 'url'>,
  width: number = VIEW_WIDTH,
): string | null {
  return variants[width] ?? variants[VIEW_WIDTH] ?? variants[THUMBNAIL_WIDTH] ?? url
}

const isHostOf = (host: string, domain: string) => host === domain || host.endsWith(`.${domain}`)

/** The address of an outside player as it may be embedded here, or null. */
export function safePlayerUrl(address: string | null | undefined): string | null {
  if (!address || !URL.canParse(address)) return null
  const url = new URL(address)
  if (url.protocol !== 'https:') return null
  if (isHostOf(url.hostname, 'youtube.com') && url.pathname.startsWith('/embed/')) {
    // This host sets no cookies until the video plays.
    url.hostname = 'www.youtube-nocookie.com'
    return url.href
  }
  if (isHostOf(url.hostname, 'twitch.tv') && !url.searchParams.has('parent')) {
    // Twitch plays only on the page that its address names.
    url.searchParams.set('parent', location.hostname)
    url.searchParams.set('autoplay', 'false')
    return url.href
  }
  return address
}

/** Whether a link's preview shows its picture large. */
export const hasLargeImage = ({ type, imageWidth }: MessageEmbed) =>
  type === 'video' || (type !== 'link' && (imageWidth ?? 0) >= 400)
