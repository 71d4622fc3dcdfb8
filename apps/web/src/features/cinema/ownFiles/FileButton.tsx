import { Button, type ButtonProps } from '@kelva/ui'
import { useRef } from 'react'

interface FileButtonProps extends Pick<ButtonProps, 'variant' | 'loading' | 'children'> {
  /** What the file is for. */
  inputLabel: string
  /** The kinds of files that are offered. */
  accept: string
  onChoose: (file: File) => void
}

/** A button that opens the file picker. */
export function FileButton({ inputLabel, accept, onChoose, ...button }: FileButtonProps) {
  const input = useRef<HTMLInputElement>(null)
  return (
    <>
      <input
        ref={input}
        type="file"
        hidden
        aria-label={inputLabel}
        accept={accept}
        onChange={({ target }) => {
          const file = target.files?.[0]
          // So that the same file can be chosen again.
          target.value = ''
          if (file) onChoose(file)
        }}
      />
      <Button {...button} size="sm" icon="file" onClick={() => input.current?.click()} />
    </>
  )
}
