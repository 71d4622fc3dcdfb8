import { useSortable } from '@dnd-kit/sortable'
import { LIMITS } from '@kelva/contract/limits'
import type { ProfileGalleryItem } from '@kelva/contract/profiles'
import { Cover, Icon, IconButton, joinClassNames, Skeleton } from '@kelva/ui'
import { useRef } from 'react'
import { IMAGE_TYPES } from '../../../core/server/upload'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { shiftBy } from '../../../shell/parts/zoomOf'
import { LoadErrorCallout } from '../../../shell/settingsKit'
import { SortablePictures } from './SortablePictures'
import { useGallery } from './useGallery'
import './gallery.css'

const MAX = LIMITS.galleryItems
const SEED = 21
const PLACEHOLDERS = 4

/** The pictures of the user's own profile. Adding, removing and sorting are saved at once. */
export function ProfileGalleryManager() {
  const { t } = useI18nNamespace('profile')
  const gallery = useGallery()
  const { pictures, isBusy } = gallery
  if (gallery.error) return <LoadErrorCallout error={gallery.error} onRetry={gallery.retry} />
  if (!pictures) {
    return (
      <div className="prof-pictures" aria-busy="true">
        {Array.from({ length: PLACEHOLDERS }, (_, index) => (
          <Skeleton key={index} w="100%" h={96} r={12} />
        ))}
      </div>
    )
  }
  const left = MAX - pictures.length
  return (
    <>
      <SortablePictures pictures={pictures} onArrange={gallery.arrange}>
        <ul className="prof-pictures" aria-label={t('gallery.listLabel', { count: pictures.length, max: MAX })}>
          {pictures.map((picture, place) => (
            <Picture
              key={picture.id}
              picture={picture}
              place={place}
              total={pictures.length}
              disabled={isBusy}
              onRemove={() => gallery.remove(picture.id)}
            />
          ))}
          {left > 0 && (
            <li>
              <AddTile progress={gallery.progress} disabled={isBusy} onAdd={gallery.add} />
            </li>
          )}
        </ul>
      </SortablePictures>
      <p className="qv-t-caption qv-c-3">{left > 0 ? t('gallery.help', { left }) : t('gallery.full', { max: MAX })}</p>
    </>
  )
}

interface PictureProps {
  picture: ProfileGalleryItem
  place: number
  total: number
  disabled: boolean
  onRemove: () => void
}

function Picture({ picture: { id, url, art }, place, total, disabled, onRemove }: PictureProps) {
  const { t } = useI18nNamespace('profile')
  const { node, setNodeRef, setActivatorNodeRef, attributes, listeners, transform, transition, isDragging } =
    useSortable({ id, disabled, attributes: { roleDescription: t('gallery.dnd.role') } })
  const index = place + 1
  return (
    <li
      ref={setNodeRef}
      className={joinClassNames('prof-picture', isDragging && 'is-dragging')}
      style={{ transform: shiftBy(transform, node.current), transition }}
    >
      <Cover image={{ src: url, art }} seed={place + SEED} />
      <button
        ref={setActivatorNodeRef}
        type="button"
        className="prof-picture-handle"
        {...attributes}
        {...listeners}
        aria-label={t('gallery.drag', { index, total })}
      >
        <Icon name="menu" size={16} />
      </button>
      <IconButton
        icon="delete"
        size="sm"
        iconSize={16}
        label={t('gallery.remove', { index })}
        // A disabled button would lose the focus during the save.
        aria-disabled={disabled}
        onClick={disabled ? undefined : onRemove}
      />
    </li>
  )
}

interface AddTileProps {
  progress: { done: number; total: number } | null
  disabled: boolean
  onAdd: (files: File[]) => void
}

function AddTile({ progress, disabled, onAdd }: AddTileProps) {
  const { t } = useI18nNamespace('profile')
  const chooser = useRef<HTMLInputElement>(null)
  return (
    <>
      <button
        type="button"
        className="prof-picture-add"
        aria-disabled={disabled}
        onClick={() => disabled || chooser.current?.click()}
      >
        <Icon name="plus" size={20} />
        <span aria-live="polite">{progress ? t('gallery.uploading', progress) : t('gallery.add')}</span>
      </button>
      <input
        ref={chooser}
        type="file"
        multiple
        hidden
        accept={IMAGE_TYPES.join()}
        onChange={({ target }) => {
          const files = [...(target.files ?? [])]
          target.value = ''
          onAdd(files)
        }}
      />
    </>
  )
}
