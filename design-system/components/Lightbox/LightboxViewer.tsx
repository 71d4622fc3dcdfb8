/*
 * Shows one item of a list, be it an image, a video or a drawn scene, with controls to zoom, pan,
 * step, save and close, inside a modal or directly in a page. The caller owns which item is shown
 * and whether the dialog is open: stepping and closing just call back, and the new index returns
 * through the props. LightboxView keeps the zoom and the offset; the top bar and the stage receive
 * them and ask for changes through callbacks. The stage tells a click on the media, which toggles
 * the zoom, from a drag, which pans.
 */
import { type KeyboardEvent, type MouseEvent, type PointerEvent, useRef, useState } from 'react'
import { Scene } from '../../art/Scene'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { saveFile } from '../../saveFile'
import { Avatar } from '../Avatar/Avatar'
import { Button } from '../Button/Button'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import { Modal } from '../Modal/Modal'
import type { LightboxItem, LightboxProps } from './Lightbox'
import './Lightbox.css'

/**
 * Zoom moves in whole steps between 1 and this limit.
 */
const MAX_ZOOM = 3
/** A press that travels further, in pixels, is no click. */
const DRAG_DISTANCE = 3
/** How every item is seen at first. */
const WHOLE = { zoom: 1, x: 0, y: 0 }

/**
 * The modal and the view share `onOpenChange`, so closing by either way reaches the caller through
 * the same callback.
 */
export function LightboxDialog(props: LightboxProps) {
  const text = useUiText()
  return (
    <Modal
      open={props.open}
      onOpenChange={props.onOpenChange}
      title={text('lightbox.label')}
      hideTitle
      className="qv-lightbox-modal"
    >
      <LightboxView {...props} />
    </Modal>
  )
}

export function LightboxView({ items, index: wanted, onIndexChange, onOpenChange, onJump, inline }: LightboxProps) {
  const text = useUiText()
  // A wanted index of 9 among 4 items shows the last, 3. Without items the upper bound is -1,
  // which finds nothing, and the view draws nothing.
  const index = Math.min(Math.max(0, wanted), items.length - 1)
  const item = items[index]
  const [view, setView] = useState(WHOLE)
  // The item that the current zoom and offset belong to. It is compared by id, so a list that
  // shifts around the same item does not reset the view.
  const [shownId, setShownId] = useState(item?.id)
  // Has to come after the hooks above, which React needs in the same order in each rendering.
  if (!item) return null
  // Setting state during rendering makes React start over at once, before the old zoom is painted
  // on the new item. The comparison keeps this from looping.
  if (shownId !== item.id) {
    setShownId(item.id)
    setView(WHOLE)
  }
  const several = items.length > 1
  const close = () => onOpenChange?.(false)
  const { zoom, x, y } = view
  const zoomTo = (wantedZoom: number) => {
    // Going from 2 to 1 also drops the offset, so the item returns to its place; going from 3 to 2
    // keeps it.
    const next = Math.min(MAX_ZOOM, Math.max(1, wantedZoom))
    setView(next === 1 ? WHOLE : { ...view, zoom: next })
  }
  const step = (by: number) => {
    // Goes round at both ends: from index 0 of 5, a step of -1 gives (0 - 1 + 5) % 5 = 4. Adding
    // the length keeps the remainder from turning negative.
    if (several) onIndexChange?.((index + by + items.length) % items.length)
  }

  // Receives keys that bubble up from the controls inside. `=` counts as plus because on many
  // keyboards the two share a key and plus needs Shift.
  function onKeyDown(event: KeyboardEvent) {
    const isImage = item?.kind === 'image'
    if (event.key === 'ArrowLeft') step(-1)
    else if (event.key === 'ArrowRight') step(1)
    else if (isImage && (event.key === '+' || event.key === '=')) zoomTo(zoom + 1)
    else if (isImage && event.key === '-') zoomTo(zoom - 1)
    else return
    // Reached just by the keys handled above; others keep their usual effect.
    event.preventDefault()
  }

  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: the label goes with the role
    <div
      className={joinClassNames('qv-lightbox', inline && 'is-inline')}
      role={inline ? 'group' : undefined}
      aria-label={inline ? text('lightbox.label') : undefined}
      onKeyDown={onKeyDown}
    >
      <TopBar item={item} zoom={zoom} onZoom={zoomTo} onJump={onJump} onClose={close} />
      <Stage
        item={item}
        zoom={zoom}
        offset={{ x, y }}
        onZoom={zoomTo}
        onPan={(to) => setView({ zoom, ...to })}
        onClose={close}
      />
      {several && (
        <>
          <IconButton
            icon="back"
            size="lg"
            round
            className="qv-lightbox-prev"
            label={text('lightbox.prev')}
            onClick={() => step(-1)}
          />
          <IconButton
            icon="forward"
            size="lg"
            round
            className="qv-lightbox-next"
            label={text('lightbox.next')}
            onClick={() => step(1)}
          />
        </>
      )}
      <div className="qv-lightbox-foot">
        <span className="qv-truncate">{item.filename}</span>
        {item.width && item.height && (
          <span>
            {item.width}×{item.height}
          </span>
        )}
        {several && (
          <span aria-live="polite">{text('lightbox.position', { index: index + 1, count: items.length })}</span>
        )}
      </div>
    </div>
  )
}

interface TopBarProps {
  item: LightboxItem
  zoom: number
  /**
   * Takes the wanted level, which the view limits to its range.
   */
  onZoom: (zoom: number) => void
  onJump?: (item: LightboxItem) => void
  onClose: () => void
}

function TopBar({ item, zoom, onZoom, onJump, onClose }: TopBarProps) {
  const text = useUiText()
  // Saving and opening prefer the original to the source on display; with neither, both links are
  // left out.
  const file = item.original ?? item.src
  return (
    <div className="qv-lightbox-top">
      {item.author && (
        <>
          <Avatar person={item.author} size={32} decorative />
          <b className="qv-truncate">{item.author.name}</b>
        </>
      )}
      {item.time && <span className="qv-lightbox-time">{item.time}</span>}
      <span className="qv-lightbox-text qv-truncate">{item.text}</span>
      {onJump && (
        <Button size="sm" variant="secondary" onClick={() => onJump(item)}>
          {text('lightbox.jump')}
        </Button>
      )}
      {item.kind === 'image' && (
        <>
          <IconButton
            icon="minimize"
            label={text('lightbox.zoomOut')}
            disabled={zoom === 1}
            onClick={() => onZoom(zoom - 1)}
          />
          <IconButton
            icon="plus"
            label={text('lightbox.zoomIn')}
            disabled={zoom === MAX_ZOOM}
            onClick={() => onZoom(zoom + 1)}
          />
        </>
      )}
      {file && (
        <>
          <a
            className="qv-ibtn"
            href={file}
            download={item.filename ?? true}
            onClick={(event) => {
              // A plain click is left to `saveFile`. The address stays on the link for the
              // browser's own commands, such as those of its context menu.
              event.preventDefault()
              void saveFile(file, item.filename)
            }}
            aria-label={text('lightbox.download')}
            title={text('lightbox.download')}
          >
            <Icon name="download" />
          </a>
          <a
            className="qv-ibtn"
            href={file}
            target="_blank"
            rel="noopener noreferrer"
            aria-label={text('lightbox.open')}
            title={text('lightbox.open')}
          >
            <Icon name="external" />
          </a>
        </>
      )}
      <IconButton icon="close" label={text('lightbox.close')} className="qv-lightbox-close" onClick={onClose} />
    </div>
  )
}

interface StageProps {
  item: LightboxItem
  zoom: number
  offset: { x: number; y: number }
  onZoom: (zoom: number) => void
  /**
   * Takes the whole new offset, not the distance since the last move.
   */
  onPan: (offset: { x: number; y: number }) => void
  onClose: () => void
}

function Stage({ item, zoom, offset, onZoom, onPan, onClose }: StageProps) {
  // The press in progress, or null. It is a ref because a change to it needs no new rendering.
  const press = useRef<{ x: number; y: number; from: StageProps['offset']; dragged: boolean } | null>(null)
  const name = item.alt ?? item.filename ?? ''

  function closeOnEmpty(event: MouseEvent) {
    // Clicks that bubble up from the media have another target and do not close, nor does a click
    // beside a zoomed item.
    if (event.target === event.currentTarget && zoom === 1) onClose()
  }

  // A video has its own controls, so it gets no press handlers. One without a source falls through
  // to the scene below.
  if (item.kind === 'video' && item.src) {
    return (
      <div className="qv-lightbox-stage" onClick={closeOnEmpty}>
        {/* biome-ignore lint/a11y/useMediaCaption: people's videos come without captions */}
        <video key={item.id} src={item.src} controls preload="metadata" aria-label={name} />
      </div>
    )
  }

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0) return
    press.current = { x: event.clientX, y: event.clientY, from: offset, dragged: false }
    // With the pointer captured, a drag goes on when it leaves the media.
    if (zoom > 1) event.currentTarget.setPointerCapture(event.pointerId)
  }

  function onPointerMove(event: PointerEvent) {
    // Released outside the window or the media, the press ends without an event here.
    if (event.buttons === 0) press.current = null
    const start = press.current
    if (!start || zoom === 1) return
    const x = event.clientX - start.x
    const y = event.clientY - start.y
    // Both directions are added up: 2 across and 1 down make 3, still a click, while 2 and 2 make
    // a drag. It stays a drag even if the pointer comes back.
    if (Math.abs(x) + Math.abs(y) > DRAG_DISTANCE) start.dragged = true
    // Measured from the start of the press: with an offset of 40 and a pointer that went from 100
    // to 130, the result is 70, however many moves came between.
    onPan({ x: start.from.x + x, y: start.from.y + y })
  }

  function onPointerUp() {
    // Toggles the zoom: 1 becomes 2, while 2 and 3 go back to 1.
    if (press.current && !press.current.dragged) onZoom(zoom === 1 ? 2 : 1)
    press.current = null
  }

  return (
    <div className="qv-lightbox-stage" onClick={closeOnEmpty}>
      <div
        className={joinClassNames('qv-lightbox-media', zoom > 1 && 'is-zoomed')}
        style={{ transform: `translate(${offset.x}px, ${offset.y}px) scale(${zoom})` }}
        onPointerDown={onPointerDown}
        onPointerMove={onPointerMove}
        onPointerUp={onPointerUp}
        onPointerCancel={() => {
          press.current = null
        }}
      >
        {item.src ? (
          <img key={item.id} src={item.src} alt={name} draggable={false} />
        ) : (
          <Scene kind={item.art ?? undefined} seed={item.seed ?? 4} />
        )}
      </div>
    </div>
  )
}
