/*
 * Shows one image, or generated art, in a tile sized before the image has loaded. fitImageBox
 * gives the width and shape, and a spoiler covers the tile until the first press. That press only
 * reveals; later ones go to onOpen.
 */
import { useState } from 'react'
import { Scene } from '../../art/Scene'
import { clickableProps } from '../../clickableProps'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { fitImageBox } from './fitImageBox'
import './ImageAttachment.css'

/** Generated art has no size of its own. */
const ART_ASPECT = 16 / 9

export interface ImageAttachmentProps {
  /** Without an address, generated art fills the tile. */
  src?: string | null
  art?: string | null
  /**
   * Only used for generated art.
   */
  seed?: number
  alt?: string
  /** The image's own size. */
  width?: number | null
  height?: number | null
  maxWidth?: number
  maxHeight?: number
  /** A caption over the image. */
  meta?: string
  /** Hidden until it is pressed. */
  spoiler?: boolean
  onOpen?: () => void
}

export function ImageAttachment({
  src,
  art,
  seed = 4,
  alt,
  width,
  height,
  maxWidth = 420,
  maxHeight = 360,
  meta,
  spoiler = false,
  onOpen,
}: ImageAttachmentProps) {
  const text = useUiText()
  // Goes from false to true and never back, so a revealed image stays so while the tile is
  // mounted.
  const [revealed, setRevealed] = useState(false)
  const hidden = spoiler && !revealed
  // With the default limits, 1000 × 1000 becomes 360 wide with aspect 1.
  const box = fitImageBox(width, height, maxWidth, maxHeight)
  // An empty alt also falls through to the caption.
  const name = alt || meta || text('chat.image.label')
  // While hidden, the label, alt text and caption all withhold what the image is called.
  const label = hidden ? text('chat.spoiler.reveal') : onOpen ? text('chat.image.open', { name }) : name
  return (
    <div
      role="img"
      {...clickableProps(hidden ? () => setRevealed(true) : onOpen)}
      className={joinClassNames('qv-image', hidden && 'is-spoiler')}
      aria-label={label}
      style={{ width: box.width, aspectRatio: box.aspect ?? (src ? undefined : ART_ASPECT) }}
    >
      {src ? (
        <img src={src} alt={hidden ? '' : name} loading="lazy" decoding="async" draggable={false} />
      ) : (
        <Scene kind={art ?? undefined} seed={seed} />
      )}
      {hidden && <span className="qv-image-spoiler">{text('chat.spoiler.reveal')}</span>}
      {meta && !hidden && <span className="qv-image-meta qv-truncate">{meta}</span>}
    </div>
  )
}
