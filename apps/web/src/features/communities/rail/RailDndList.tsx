/*
 * Renders the rail's entries inside a dnd-kit context, so that they can be moved by mouse, pen or
 * keyboard. The drag's state comes from useRailDrag: the sensors report start, drop and cancel to
 * it, arrow keys are handed to it as well, and it returns the current target, the drop line and
 * the text to announce. A pointer drag shows a preview under the pointer, while a keyboard drag
 * has none. Preview and line are rendered into the document body, outside the rail.
 */
import {
  DndContext,
  DragOverlay,
  KeyboardSensor,
  PointerSensor,
  useDraggable,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import { RailContext } from '@kelva/ui'
import {
  createContext,
  type MouseEvent,
  type PointerEvent,
  type ReactNode,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { RailEntryList, type RailHandle, type RailListProps } from '../../../shell/RailEntryList'
import { RailDragPreview } from './RailDragPreview'
import { takeSwallowedClick, targetKey, useRailDrag } from './useRailDrag'
import './railDrag.css'

/** A shorter movement stays a click. */
const BY_POINTER = { activationConstraint: { distance: 6 } }

/**
 * Space picks an entry up and also drops it. Enter only drops, so on an entry at rest it keeps its
 * usual effect.
 */
const KEYBOARD_CODES = { start: ['Space'], cancel: ['Escape'], end: ['Space', 'Enter'] }
/** The drag layer makes its own announcements, below. */
const SILENT = {
  // Returning undefined makes dnd-kit announce nothing; otherwise its default texts would be read
  // out in addition to the status element below.
  onDragStart: () => undefined,
  onDragOver: () => undefined,
  onDragEnd: () => undefined,
  onDragCancel: () => undefined,
}

/** Touch scrolls the rail, and a long press opens an entry's menu. */
class RailPointerSensor extends PointerSensor {
  static override activators: typeof PointerSensor.activators = [
    {
      eventName: 'onPointerDown',
      // Only the main button of the primary pointer can begin a drag, so a right click or a second
      // finger does not.
      handler: ({ nativeEvent: { isPrimary, button, pointerType } }: PointerEvent) =>
        isPrimary && button === 0 && pointerType !== 'touch',
    },
  ]
}

/** Screen readers get the instructions for moving only at the first entry, not at each. */
const FirstEntry = createContext<string | undefined>(undefined)

function RailDragSlot({ id, children }: { id: string; children: (handle: RailHandle) => ReactNode }) {
  const { t } = useI18nNamespace('community')
  const { setNodeRef, attributes, listeners } = useDraggable({
    id,
    attributes: { roleDescription: t('rail.dnd.roleDescription') },
  })
  return children({
    ref: setNodeRef,
    ...attributes,
    'aria-describedby': useContext(FirstEntry) === id ? attributes['aria-describedby'] : undefined,
    ...listeners,
    // This runs in the capture phase, before the entry's own click handlers, so a click that is to
    // be swallowed never reaches them.
    onClickCapture(event: MouseEvent) {
      if (!takeSwallowedClick()) return
      event.preventDefault()
      event.stopPropagation()
    },
  })
}

/** The rail's entries, which can be dragged with the pointer and moved from the keyboard. */
export function RailDndList(list: RailListProps) {
  const { t } = useI18nNamespace('community')
  const { drag, line, announcement, onArrow, onStart, onDrop, onCancel } = useRailDrag(list.open, t)
  // The keyboard options are created once and would otherwise keep the first onArrow for good. The
  // ref lets them call the one from the latest rendering.
  const arrow = useRef(onArrow)
  // A layout effect runs before the browser paints, so a key press after the rendering already
  // finds the new handler.
  useLayoutEffect(() => {
    arrow.current = onArrow
  })
  // New options at each rendering would render all entries again.
  const [byKeyboard] = useState(() => ({
    keyboardCodes: KEYBOARD_CODES,
    // The arrow keys choose among places; the entry itself does not move.
    coordinateGetter: (event: KeyboardEvent) => void arrow.current(event),
  }))
  const sensors = useSensors(useSensor(RailPointerSensor, BY_POINTER), useSensor(KeyboardSensor, byKeyboard))
  const context = useMemo(() => ({ suppressPreview: drag !== null }), [drag])
  const accessibility = useMemo(
    () => ({
      announcements: SILENT,
      screenReaderInstructions: { draggable: t('rail.dnd.instructions') },
      restoreFocus: false,
    }),
    [t],
  )
  // Only targets that join two entries mark an entry of the list; an insertion is shown by the
  // drop line instead.
  const joins = drag && drag.target.kind !== 'insert' ? targetKey(drag.target) : null

  return (
    <RailContext.Provider value={context}>
      <DndContext
        sensors={sensors}
        accessibility={accessibility}
        onDragStart={onStart}
        onDragEnd={onDrop}
        onDragCancel={onCancel}
      >
        <FirstEntry.Provider value={list.entries[0]?.key}>
          <RailEntryList {...list} Slot={RailDragSlot} sourceKey={drag?.key} dropKey={joins} />
        </FirstEntry.Provider>
        {createPortal(
          <>
            <DragOverlay dropAnimation={null} zIndex={96}>
              {drag && !drag.keyboard && <RailDragPreview entries={list.entries} dragKey={drag.key} />}
            </DragOverlay>
            {line && <div className="qv-rail-drop" style={{ left: line.x, top: line.y }} aria-hidden="true" />}
          </>,
          document.body,
        )}
      </DndContext>
      <span className="qv-sr" role="status" aria-live="assertive">
        {announcement}
      </span>
    </RailContext.Provider>
  )
}
