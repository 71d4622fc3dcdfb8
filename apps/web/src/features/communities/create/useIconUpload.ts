import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { type CropRect, uploadFile } from '../../../core/server/upload'

interface ChosenIcon {
  /** A local picture, or the server's version once it has cropped an animated one. */
  preview: string
  /** Percent; null without a running upload. */
  progress: number | null
}

/** Uploads a community's icon while the person fills in the next steps. Only the newest choice counts. */
export function useIconUpload(onFailure: (error: unknown) => void) {
  const [icon, setIcon] = useState<ChosenIcon | null>(null)
  const latestFailure = useRef(onFailure)
  latestFailure.current = onFailure
  /** Resolves to the attachment's id, or to null when the upload failed. */
  const upload = useRef<Promise<Snowflake | null> | null>(null)
  const turn = useRef(0)

  const preview = icon?.preview
  useEffect(() => {
    if (preview?.startsWith('blob:')) return () => URL.revokeObjectURL(preview)
  }, [preview])
  useEffect(
    () => () => {
      turn.current += 1
    },
    [],
  )

  function take(file: File, crop?: CropRect) {
    turn.current += 1
    const own = turn.current
    /** Changes the icon, unless another one has been chosen. */
    const update = (changes: Partial<ChosenIcon>) => {
      if (own === turn.current) setIcon((now) => now && { ...now, ...changes })
    }
    setIcon({ preview: URL.createObjectURL(file), progress: 0 })
    upload.current = uploadFile(file, 'icon', { crop, onProgress: (progress) => update({ progress }) }).then(
      ({ id, url }) => {
        update({ progress: null, ...(crop && url && { preview: url }) })
        return id
      },
      (error) => {
        if (own === turn.current) {
          // The community will have no icon, so none is shown either.
          setIcon(null)
          latestFailure.current(error)
        }
        return null
      },
    )
  }

  function remove() {
    turn.current += 1
    upload.current = null
    setIcon(null)
  }

  return { icon, take, remove, uploaded: () => upload.current }
}
