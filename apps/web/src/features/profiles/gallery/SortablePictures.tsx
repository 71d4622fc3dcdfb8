import {
  type Announcements,
  closestCenter,
  DndContext,
  type DragEndEvent,
  KeyboardSensor,
  PointerSensor,
  type UniqueIdentifier,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import { arrayMove, rectSortingStrategy, SortableContext, sortableKeyboardCoordinates } from '@dnd-kit/sortable'
import type { ProfileGalleryItem } from '@kelva/contract/profiles'
import { type ReactNode, useEffect, useMemo, useRef } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { holdEscape, releaseEscape } from '../../../shell/parts/unsaved'

/** A shorter movement stays a click. */
const BY_POINTER = { activationConstraint: { distance: 4 } }
const BY_KEYBOARD = { coordinateGetter: sortableKeyboardCoordinates }

interface SortablePicturesProps {
  pictures: readonly ProfileGalleryItem[]
  onArrange: (pictures: ProfileGalleryItem[]) => unknown
  children: ReactNode
}

/** Lets the user sort the pictures, by pointer and keyboard, with announcements for screen readers. */
export function SortablePictures({ pictures, onArrange, children }: SortablePicturesProps) {
  const { t } = useI18nNamespace('profile')
  const ids = pictures.map(({ id }) => id)
  const sensors = useSensors(useSensor(PointerSensor, BY_POINTER), useSensor(KeyboardSensor, BY_KEYBOARD))
  const places = useRef(ids)
  places.current = ids
  const announcements = useMemo<Announcements>(() => {
    const placeOf = ({ id }: { id: UniqueIdentifier }) => places.current.indexOf(String(id)) + 1
    return {
      onDragStart: ({ active }) => t('gallery.dnd.start', { index: placeOf(active) }),
      onDragOver: ({ active, over }) =>
        over ? t('gallery.dnd.over', { index: placeOf(active), target: placeOf(over) }) : undefined,
      onDragEnd: ({ active, over }) =>
        over ? t('gallery.dnd.end', { index: placeOf(active), target: placeOf(over) }) : t('gallery.dnd.cancel'),
      onDragCancel: () => t('gallery.dnd.cancel'),
    }
  }, [t])

  useEffect(() => releaseEscape, [])

  function drop({ active, over }: DragEndEvent) {
    releaseEscape()
    if (!over || over.id === active.id) return
    onArrange(arrayMove([...pictures], ids.indexOf(String(active.id)), ids.indexOf(String(over.id))))
  }
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      accessibility={{ announcements, screenReaderInstructions: { draggable: t('gallery.dnd.instructions') } }}
      onDragStart={holdEscape}
      onDragEnd={drop}
      onDragCancel={releaseEscape}
    >
      <SortableContext items={ids} strategy={rectSortingStrategy}>
        {children}
      </SortableContext>
    </DndContext>
  )
}
