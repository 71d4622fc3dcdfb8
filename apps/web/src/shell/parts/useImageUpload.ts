import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { onAccountChange } from '../../core/account/accountReset'
import { ApiError } from '../../core/server/api'
import { type CropRect, UPLOAD_RULES, type UploadPurpose, uploadFile, uploadProblem } from '../../core/server/upload'

const MIB = 1024 * 1024

/** A picture that has been uploaded but not saved, or the wish to have none. */
export type ImageChange = { kind: 'set'; attachmentId: Snowflake; preview: string } | { kind: 'remove' }

/** The changed picture in a save: its attachment, or null to have none. */
export const attachmentOf = (change: ImageChange): Snowflake | null =>
  change.kind === 'set' ? change.attachmentId : null

/** Why a picture was not taken, in the words of the asking screen. */
export interface ImageUploadTexts {
  tooLarge?: (megabytes: number) => string
  unsupported?: () => string
  /** Also creates the text for failures that have none of their own here. */
  failed: (reason: unknown) => string
}

export interface ImageUpload {
  /** The chosen file, until it is cut or given up. */
  chosen: File | null
  /** Returns whether the file is accepted. */
  choose: (file: File | null) => boolean
  /** Sends the cut picture; an animated one with the part that the server shall keep. */
  send: (file: File, crop?: CropRect) => Promise<void>
  /** The progress of a running upload. */
  percent: number | null
  cancel: () => void
  error: string | null
}

/**
 * Uploads a picture, which waits on the server until its record is saved. With `outlivesScreen` the upload continues
 * after the screen was left, for pictures that `onSent` saves at once.
 */
export function useImageUpload(
  purpose: UploadPurpose,
  texts: ImageUploadTexts,
  onSent: (change: ImageChange) => void,
  outlivesScreen = false,
): ImageUpload {
  const [chosen, setChosen] = useState<File | null>(null)
  const [percent, setPercent] = useState<number | null>(null)
  const [error, setError] = useState<string | null>(null)
  const upload = useRef<AbortController>(undefined)
  const previews = useRef<string[]>([])

  useEffect(
    () => () => {
      if (!outlivesScreen) upload.current?.abort()
      for (const address of previews.current) URL.revokeObjectURL(address)
    },
    [outlivesScreen],
  )

  function choose(file: File | null) {
    setError(null)
    const problem = file && uploadProblem(file, purpose)
    if (problem === 'TOO_LARGE' && texts.tooLarge) {
      setError(texts.tooLarge(Math.round(UPLOAD_RULES[purpose].maxSize / MIB)))
    } else if (problem) setError(texts.unsupported?.() ?? texts.failed(new ApiError(400, problem, '')))
    else setChosen(file)
    return !problem
  }

  async function send(file: File, crop?: CropRect) {
    const controller = new AbortController()
    const { signal } = controller
    upload.current = controller
    setChosen(null)
    setPercent(0)
    const onProgress = (sent: number) => signal.aborted || setPercent(sent)
    const stopWaiting = onAccountChange(() => controller.abort())
    try {
      const { id, url } = await uploadFile(file, purpose, { crop, signal, onProgress })
      if (signal.aborted) return
      // The server's cropped picture differs from the file.
      const preview = (crop && url) || URL.createObjectURL(file)
      previews.current.push(preview)
      onSent({ kind: 'set', attachmentId: id, preview })
    } catch (reason) {
      if (!signal.aborted) setError(texts.failed(reason))
    } finally {
      stopWaiting()
      if (!signal.aborted) setPercent(null)
    }
  }

  function cancel() {
    upload.current?.abort()
    // The server may still be answering the request before the picture's own.
    setPercent(null)
  }

  return { chosen, choose, send, percent, cancel, error }
}
