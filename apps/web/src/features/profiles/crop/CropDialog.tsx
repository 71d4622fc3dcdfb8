/*
 * Shows a picked picture in a cropper and hands the chosen part to the caller. The file becomes an
 * object URL, the cropper reports a rectangle for it, and applying turns that rectangle into an
 * output size. A still picture is then encoded here, while an animated one goes out whole with its
 * rectangle. Applying is possible only once a rectangle has been reported for the present file.
 */
import { Button, Modal } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { pageZoom } from '../../../core/account/appearance'
import type { CropRect } from '../../../core/server/upload'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { cropOutputSize, type ImageRect } from './cropGeometry'
import { encodeCrop, isAnimatedImage } from './encodeImage'
import { ImageCropper } from './ImageCropper'

/**
 * The widest frame, for pictures wider than high; others get the smaller one. Narrow windows
 * shrink both: at 400 pixels and zoom 1 there are 400 - 80 = 320 left, so a wide frame is 320 and
 * a square one stays 280.
 */
const WIDE_FRAME_PX = 440
const FRAME_PX = 280
/** Room beside the frame on narrow screens. */
const MARGIN_PX = 80
/** The server stores no narrower pictures. */
const MIN_OUTPUT_PX = 16

const EXTENSIONS: Partial<Record<string, string>> = { 'image/webp': 'webp', 'image/png': 'png' }

export interface CropDialogProps {
  file: File
  aspect: number
  shape?: 'rect' | 'round'
  title: string
  /** Pixels. */
  maxOutput: number
  onCancel: () => void
  /** A still image is returned cropped; an animated one unchanged, with the part that the server has to keep. */
  onCropped: (file: File, crop?: CropRect) => void
}

/**
 * Replaces only the last extension, by the type that the encoded picture really has: "a.b.png" as
 * WebP becomes "a.b.webp". A name that is nothing but an extension becomes "image", and a type not
 * listed above gets jpg.
 */
const newName = ({ name }: File, type: string) =>
  `${name.replace(/\.[^.]+$/, '') || 'image'}.${EXTENSIONS[type] ?? 'jpg'}`

/** Lets a person choose the part of a picture to upload. */
export function CropDialog({ file, aspect, shape, title, maxOutput, onCancel, onCropped }: CropDialogProps) {
  const { t } = useI18nNamespace('profile')
  const [address, setAddress] = useState<string | null>(null)
  const [rect, setRect] = useState<ImageRect | null>(null)
  const { isSending: isBusy, error, setError, submit } = useSubmission(() => t('crop.failed'))

  // Runs again for each new file. The old rectangle belongs to the former picture, so it is
  // cleared, which also disables the apply button until the cropper reports again.
  useEffect(() => {
    const made = URL.createObjectURL(file)
    setAddress(made)
    setRect(null)
    setError(null)
    // An object URL keeps its file in memory until it is revoked, so each one is released when the
    // file changes or the dialog closes.
    return () => URL.revokeObjectURL(made)
  }, [file, setError])

  async function apply() {
    if (!address || !rect) return
    const size = cropOutputSize(rect, aspect, maxOutput)
    // Drawing an animation for a crop would keep a single frame, so the file stays as it is and
    // the rectangle travels with it.
    if (await isAnimatedImage(file)) {
      // Raises a very small selection to the least width: 9 becomes 16. Only the width is sent
      // beside the rectangle.
      onCropped(file, { ...rect, outWidth: Math.max(MIN_OUTPUT_PX, size.width) })
    } else {
      const image = await encodeCrop(address, rect, size)
      onCropped(new File([image], newName(file, image.type), { type: image.type }))
    }
  }

  return (
    <Modal
      open
      title={title}
      description={t('crop.description')}
      dismissable={!isBusy}
      onOpenChange={(open) => !open && onCancel()}
      footer={
        <>
          <Button variant="ghost" disabled={isBusy} onClick={onCancel}>
            {t('actions.cancel')}
          </Button>
          <Button loading={isBusy} disabled={!rect} onClick={() => submit(apply)}>
            {t('crop.apply')}
          </Button>
        </>
      }
    >
      {address && (
        <ImageCropper
          src={address}
          aspect={aspect}
          shape={shape}
          label={title}
          frameWidth={Math.min(aspect > 1 ? WIDE_FRAME_PX : FRAME_PX, window.innerWidth / pageZoom() - MARGIN_PX)}
          onChange={setRect}
          onError={() => setError(t('crop.failed'))}
        />
      )}
      <DialogError text={error} />
    </Modal>
  )
}
