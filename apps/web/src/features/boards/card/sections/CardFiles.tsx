import type { CardDetail, CardFile } from '@kelva/contract/boards'
import type { Snowflake, User } from '@kelva/contract/records'
import { FileAttachment, IconButton, ImageAttachment, Lightbox } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { toPersonView } from '../../../../core/people/relationships'
import { isUploadImageType } from '../../../../core/server/upload'
import { useI18nNamespace, useLanguage } from '../../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../../shell/parts/AsyncConfirmDialog'
import { cardApi } from '../../api'
import { writeCard } from '../../cachedCards'
import { formatCardDate } from '../cardDates'
import { CardSection } from './CardSection'
import { type CardUpload, type CardUploads, useUploadErrorText } from './useCardUploads'

const IMAGE_WIDTH = 220
const IMAGE_HEIGHT = 150

interface CardFilesProps {
  card: CardDetail
  canEdit: boolean
  people: ReadonlyMap<Snowflake, User>
  uploads: CardUploads
}

const isPreviewableImage = ({ url, contentType }: CardFile) => Boolean(url) && isUploadImageType(contentType)

export function CardFiles({ card, canEdit, people, uploads }: CardFilesProps) {
  const { t } = useI18nNamespace('boards')
  const queryClient = useQueryClient()
  const [openImage, setOpenImage] = useState<number | null>(null)
  const [removing, setRemoving] = useState<CardFile | null>(null)
  const files = card.attachmentList
  if (files.length === 0 && uploads.entries.length === 0) return null

  const images = files.filter(isPreviewableImage)
  const others = files.filter((file) => !isPreviewableImage(file))
  const removeButton = (file: CardFile) =>
    canEdit && (
      <IconButton
        icon="delete"
        size="sm"
        label={t('attach.remove', { name: file.filename })}
        onClick={() => setRemoving(file)}
      />
    )
  return (
    <CardSection icon="upload" title={t('attach.title')} count={files.length}>
      {images.length > 0 && (
        <ul className="board-images">
          {images.map((file, index) => (
            <li key={file.id}>
              <ImageAttachment
                src={file.variants?.['480'] ?? file.url}
                width={file.width}
                height={file.height}
                maxWidth={IMAGE_WIDTH}
                maxHeight={IMAGE_HEIGHT}
                alt={file.filename}
                onOpen={() => setOpenImage(index)}
              />
              <div className="board-image-foot">
                <span className="qv-truncate" title={file.filename}>
                  {file.filename}
                </span>
                {removeButton(file)}
              </div>
            </li>
          ))}
        </ul>
      )}
      {(others.length > 0 || uploads.entries.length > 0) && (
        <ul className="board-files">
          {others.map((file) => (
            <li key={file.id} className="board-file">
              <FileAttachment name={file.filename} size={file.size} href={file.url} />
              {removeButton(file)}
            </li>
          ))}
          {uploads.entries.map((upload) => (
            <UploadRow key={upload.id} upload={upload} uploads={uploads} />
          ))}
        </ul>
      )}
      <CardLightbox images={images} people={people} index={openImage} onIndexChange={setOpenImage} />
      {removing && (
        <AsyncConfirmDialog
          destructive
          title={t('attach.removeTitle', { name: removing.filename })}
          description={t('attach.removeHelp')}
          confirmLabel={t('attach.removeAction')}
          onConfirm={async () => writeCard(queryClient, await cardApi.detach(card, removing.id))}
          onClose={() => setRemoving(null)}
        />
      )}
    </CardSection>
  )
}

function UploadRow({ upload, uploads }: { upload: CardUpload; uploads: CardUploads }) {
  const { t } = useI18nNamespace('boards')
  const errorText = useUploadErrorText()
  const { id, file, progress, error } = upload
  const hasFailed = error !== null
  return (
    <li className="board-file">
      <FileAttachment
        name={file.name}
        size={file.size}
        progress={progress}
        failed={hasFailed}
        onCancel={() => uploads.dismiss(id)}
        onRetry={() => uploads.retry(upload)}
      />
      {hasFailed && (
        <>
          <IconButton
            icon="close"
            size="sm"
            label={t('attach.dismiss', { name: file.name })}
            onClick={() => uploads.dismiss(id)}
          />
          <p role="alert" className="board-file-error">
            {errorText(error)}
          </p>
        </>
      )}
    </li>
  )
}

interface CardLightboxProps {
  images: readonly CardFile[]
  people: ReadonlyMap<Snowflake, User>
  /** None while it is closed. */
  index: number | null
  onIndexChange: (index: number | null) => void
}

function CardLightbox({ images, people, index, onIndexChange }: CardLightboxProps) {
  const language = useLanguage()
  const items = images.map((file) => {
    const uploader = people.get(file.uploaderId)
    return {
      id: file.id,
      kind: 'image' as const,
      src: file.variants?.['1280'] ?? file.url,
      original: file.url,
      filename: file.filename,
      width: file.width,
      height: file.height,
      alt: file.filename,
      author: uploader ? toPersonView(uploader, null) : null,
      time: formatCardDate(language, file.createdAt),
    }
  })
  return (
    <Lightbox
      items={items}
      index={index ?? 0}
      onIndexChange={onIndexChange}
      open={index !== null}
      onOpenChange={(open) => !open && onIndexChange(null)}
    />
  )
}
