/*
 * Uploads a picture as soon as it is chosen and hands the outcome to the parent, which holds the
 * field's value. The hidden file input leads to pick, which rejects unsuitable files and passes
 * the others to upload; remove reports that the stored picture shall go. The component itself
 * keeps just the percentage and the AbortController of the latest upload. upload and remove both
 * abort that controller first, so an overtaken upload can no longer change the value or the
 * progress.
 */
import { Button, useToast } from '@kelva/ui'
import { type ChangeEvent, useEffect, useId, useRef, useState } from 'react'
import { type UploadPurpose, uploadFile, uploadProblem } from '../../../core/server/upload'
import { useStaffErrorText, useStaffI18n } from '../kit'
import type { ImageFieldValue } from './values'
import './storefront.css'

export interface StorefrontImageFieldProps {
  label: string
  help?: string
  purpose: UploadPurpose
  /** The address of the stored picture. */
  current: string | null | undefined
  value: ImageFieldValue
  onChange: (value: ImageFieldValue) => void
  /** Called when an upload begins and ends: a save in between would lack the chosen picture. */
  onBusy?: (isBusy: boolean) => void
  texts?: typeof IMAGE_TEXTS
  testId?: string
}

/** The keys of the field's texts. */
const IMAGE_TEXTS = {
  pick: 'market.storefront.pick',
  remove: 'market.storefront.remove',
  ready: 'market.storefront.ready',
  removed: 'market.storefront.removed',
  invalid: 'market.storefront.imageInvalid',
}

/** A picture in an editor, uploaded as soon as it is chosen. A newer choice cancels the earlier upload. */
export function StorefrontImageField(props: StorefrontImageFieldProps) {
  const { label, help, purpose, current, value, onChange, onBusy, texts = IMAGE_TEXTS, testId } = props
  const { t } = useStaffI18n()
  const { toast, dismiss } = useToast()
  const errorText = useStaffErrorText()
  const labelId = useId()
  const input = useRef<HTMLInputElement>(null)
  // Null means that no upload is running; 0 is an upload that has just begun and already changes
  // the button's text.
  const [progress, setProgress] = useState<number | null>(null)
  const running = useRef<AbortController | null>(null)
  // A closed editor needs no upload.
  useEffect(() => () => running.current?.abort(), [])

  /** A toast of its own, which disappears with the next choice. */
  const tellFailure = (title: string) => toast({ id: labelId, tone: 'error', title })

  async function upload(file: File) {
    running.current?.abort()
    running.current = new AbortController()
    // A call keeps its own signal, since running.current may soon belong to a newer upload. If the
    // checks below read the ref, an overtaken upload would find the newer, unaborted controller
    // and report its stale id.
    const { signal } = running.current
    const onProgress = (percent: number) => signal.aborted || setProgress(percent)
    setProgress(0)
    onBusy?.(true)
    try {
      const { id } = await uploadFile(file, purpose, { signal, onProgress })
      if (!signal.aborted) onChange({ id, name: file.name })
    } catch (error) {
      if (!signal.aborted) tellFailure(errorText(error))
    } finally {
      if (!signal.aborted) setProgress(null)
      // This runs after an abort too, so that a counter such as useUploads stays right. If a
      // second choice overtakes the first, the count goes 1, 2, 1, 0; without the end of the
      // aborted upload it would stop at 1 and block saving.
      onBusy?.(false)
    }
  }

  function pick({ target }: ChangeEvent<HTMLInputElement>) {
    // The file is taken before the input is cleared, because clearing also empties its file list.
    const [file] = target.files ?? []
    // So that the same file can be chosen again.
    target.value = ''
    if (!file) return
    dismiss(labelId)
    if (uploadProblem(file, purpose)) tellFailure(t(texts.invalid))
    else void upload(file)
  }

  function remove() {
    // Otherwise an upload that finished later would put its picture back through onChange.
    running.current?.abort()
    setProgress(null)
    onChange({ id: null, name: '' })
  }

  // A choice or a removal makes value an object, which hides the stored picture at once although
  // current is still set.
  const showsStored = Boolean(current) && value === null
  const note = () => {
    if (!value) return help
    return value.id ? t(texts.ready, { name: value.name }) : t(texts.removed)
  }
  return (
    <div role="group" aria-labelledby={labelId} className="sf-image">
      <span id={labelId} className="qv-t-label">
        {label}
      </span>
      <div className="sf-image-row">
        {showsStored && <img src={current ?? ''} alt="" className="sf-thumb" />}
        <Button size="sm" variant="secondary" icon="image" onClick={() => input.current?.click()}>
          {progress === null ? t(texts.pick) : t('market.games.uploading', { value: Math.round(progress) })}
        </Button>
        {(showsStored || value?.id) && (
          <Button size="sm" variant="ghost" onClick={remove}>
            {t(texts.remove)}
          </Button>
        )}
        <input
          ref={input}
          type="file"
          hidden
          accept="image/png,image/jpeg,image/webp"
          aria-label={label}
          data-testid={testId}
          onChange={pick}
        />
      </div>
      <p className="qv-t-caption qv-c-3" aria-live="polite">
        {note()}
      </p>
    </div>
  )
}
