import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ApiError } from '../../core/server/api'
import { apiErrorText } from '../../core/server/errorTexts'
import { uploadFile, uploadProblem } from '../../core/server/upload'

interface Screenshot {
  attachmentId: Snowflake
  /** Address of the picture in this page. */
  preview: string
}

/** A picture that goes with the message. It is uploaded as soon as it is chosen, and given up with the dialog. */
export function useScreenshot(onError: (text: string | null) => void) {
  const { t } = useTranslation('common')
  const [screenshot, setScreenshot] = useState<Screenshot | null>(null)
  /** Percent while an upload runs. */
  const [progress, setProgress] = useState<number | null>(null)
  const upload = useRef<AbortController>(null)
  const preview = screenshot?.preview

  useEffect(() => () => upload.current?.abort(), [])
  useEffect(() => {
    if (preview) return () => URL.revokeObjectURL(preview)
  }, [preview])

  async function add(file: File) {
    onError(null)
    if (uploadProblem(file, 'feedback')) return onError(t('feedback.shotInvalid'))
    const controller = new AbortController()
    const { signal } = controller
    upload.current = controller
    setProgress(0)
    try {
      const attachment = await uploadFile(file, 'feedback', { onProgress: setProgress, signal })
      if (!signal.aborted) setScreenshot({ attachmentId: attachment.id, preview: URL.createObjectURL(file) })
    } catch (error) {
      if (!signal.aborted) onError(error instanceof ApiError ? apiErrorText(error) : t('feedback.shotFailed'))
    } finally {
      setProgress(null)
    }
  }

  return { screenshot, progress, add, remove: () => setScreenshot(null) }
}
