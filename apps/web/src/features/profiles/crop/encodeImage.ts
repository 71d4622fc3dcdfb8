/** Cropping a still image in the page. Animated ones are left to the server, which crops every frame. */
import type { ImageRect, Size } from './cropGeometry'

const QUALITY = 0.92
const HEADER_BYTES = 32
/** The position of the feature flags in an extended WebP file, and the flag for an animation. */
const WEBP_FLAGS_AT = 20
const WEBP_ANIMATION = 2

export async function isAnimatedImage(file: File): Promise<boolean> {
  if (file.type === 'image/gif') return true
  if (file.type !== 'image/webp') return false
  try {
    const bytes = new Uint8Array(await file.slice(0, HEADER_BYTES).arrayBuffer())
    const textAt = (start: number) => String.fromCharCode(...bytes.slice(start, start + 4))
    return (
      textAt(0) === 'RIFF' &&
      textAt(8) === 'WEBP' &&
      textAt(12) === 'VP8X' &&
      ((bytes[WEBP_FLAGS_AT] ?? 0) & WEBP_ANIMATION) !== 0
    )
  } catch {
    return false
  }
}

/** Rejects when the browser cannot read or write the image. */
export async function encodeCrop(
  address: string,
  rect: ImageRect,
  size: Size,
  type = 'image/webp',
  quality = QUALITY,
): Promise<Blob> {
  const image = new Image()
  image.src = address
  await image.decode()
  const canvas = document.createElement('canvas')
  canvas.width = size.width
  canvas.height = size.height
  const context = canvas.getContext('2d')
  if (!context) throw new Error('No drawing context')
  context.imageSmoothingQuality = 'high'
  context.drawImage(image, rect.x, rect.y, rect.width, rect.height, 0, 0, size.width, size.height)

  const encode = (wanted: string) => new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, wanted, quality))
  const first = await encode(type)
  // Some browsers cannot write WebP and return a far larger PNG instead.
  const result = first && (type !== 'image/webp' || first.type === type) ? first : await encode('image/jpeg')
  if (!result) throw new Error('The image could not be encoded')
  return result
}
