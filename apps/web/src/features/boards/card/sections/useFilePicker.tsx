import { type ReactNode, useRef } from 'react'

/** A hidden field for files and what opens it. */
export function useFilePicker(onFiles: (files: readonly File[]) => void): { input: ReactNode; open: () => void } {
  const field = useRef<HTMLInputElement>(null)
  return {
    input: (
      <input
        ref={field}
        type="file"
        multiple
        hidden
        onChange={(event) => {
          onFiles([...(event.target.files ?? [])])
          // Else the same file could not be chosen again.
          event.target.value = ''
        }}
      />
    ),
    open: () => field.current?.click(),
  }
}
