import type { ComponentProps, RefObject } from 'react'
import { CropDialog } from '../../core/frame/shellModules'
import { IMAGE_TYPES } from '../../core/server/upload'

type CropProps = ComponentProps<typeof CropDialog>

interface ImageChooserProps extends Omit<CropProps, 'file' | 'onCancel' | 'onCropped'> {
  /** A click on it asks for a file. */
  inputRef: RefObject<HTMLInputElement | null>
  upload: { chosen: File | null; choose: (file: File | null) => void; send: CropProps['onCropped'] }
}

/** Asks for a picture and lets the person cut it before it is sent. The button that opens it belongs to the caller. */
export function ImageChooser({ inputRef, upload: { chosen, choose, send }, ...crop }: ImageChooserProps) {
  return (
    <>
      <input
        ref={inputRef}
        type="file"
        hidden
        accept={IMAGE_TYPES.join()}
        onChange={({ target }) => {
          choose(target.files?.[0] ?? null)
          // The same file can be chosen again.
          target.value = ''
        }}
      />
      {chosen && <CropDialog {...crop} file={chosen} onCancel={() => choose(null)} onCropped={send} />}
    </>
  )
}
