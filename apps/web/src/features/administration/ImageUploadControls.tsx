import { Button, Meter } from '@kelva/ui'
import { useCommunitySettingsI18n } from '../../shell/parts/texts'
import type { ImageUpload } from '../../shell/parts/useImageUpload'
import './imageUploadControls.css'

interface ImageUploadControlsProps {
  upload: ImageUpload
  chooseLabel: string
  onChoose: () => void
  /** The announcement for assistive technology during the upload. */
  progress: { label: string; valueText?: string }
  removeLabel: string
  /** Absent where there is no picture to take away. */
  onRemove?: () => void
}

/** The buttons beside a picture: another one, none, or an end to the upload; and what went wrong with it. */
export function ImageUploadControls({
  upload: { percent, cancel, error },
  chooseLabel,
  onChoose,
  progress,
  removeLabel,
  onRemove,
}: ImageUploadControlsProps) {
  const { t } = useCommunitySettingsI18n()
  const isSending = percent !== null
  return (
    <>
      <div className="adm-upload">
        {isSending && <Meter kind="progress" size="sm" hideLabel max={100} value={percent} {...progress} />}
        {/* One button for both, so that it keeps the focus. */}
        <Button
          size="sm"
          variant={isSending ? 'ghost' : 'secondary'}
          icon={isSending ? undefined : 'upload'}
          onClick={isSending ? cancel : onChoose}
        >
          {isSending ? t('upload.cancel') : chooseLabel}
        </Button>
        {!isSending && onRemove && (
          <Button size="sm" variant="ghost" onClick={onRemove}>
            {removeLabel}
          </Button>
        )}
      </div>
      {error && (
        <p role="alert" className="qv-t-caption adm-upload-error">
          {error}
        </p>
      )}
    </>
  )
}
