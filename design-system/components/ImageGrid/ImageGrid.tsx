import { Scene } from '../../art/Scene'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import './ImageGrid.css'

/** The layouts end here; the last tile also represents the images without one of their own. */
const MAX_TILES = 4

export interface ImageGridItem {
  id?: string
  src?: string | null
  /** Kind of the generated scene that is drawn without an address. */
  art?: string | null
  seed?: number
  alt?: string
}

/** Several images as one set of tiles. */
export function ImageGrid({ items, onOpen }: { items: readonly ImageGridItem[]; onOpen?: (index: number) => void }) {
  const text = useUiText()
  const tiles = items.slice(0, MAX_TILES)
  const hidden = items.length - tiles.length
  return (
    <div
      className={joinClassNames('qv-gallery', `qv-gallery--${tiles.length}`)}
      role="group"
      aria-label={text('chat.gallery.label', { count: items.length })}
    >
      {tiles.map((item, index) => {
        const more = hidden > 0 && index === tiles.length - 1
        const name = text('chat.gallery.item', { index: index + 1, count: items.length })
        return (
          <button
            key={item.id ?? index}
            type="button"
            className="qv-gallery-tile"
            aria-label={more ? `${name}, ${text('chat.gallery.more', { count: hidden })}` : name}
            onClick={() => onOpen?.(index)}
          >
            {item.src ? (
              <img src={item.src} alt={item.alt ?? ''} loading="lazy" decoding="async" draggable={false} />
            ) : (
              <Scene kind={item.art ?? undefined} seed={item.seed} />
            )}
            {more && (
              <span className="qv-gallery-more" aria-hidden="true">
                +{hidden}
              </span>
            )}
          </button>
        )
      })}
    </div>
  )
}
