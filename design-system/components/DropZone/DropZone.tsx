import { type DragEvent, type ReactNode, useRef, useState } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Button } from '../Button/Button'
import { Icon } from '../Icon/Icon'
import './DropZone.css'

export interface DropZoneProps {
  /** The accessible name of the file field. */
  label: string
  buttonLabel: string
  title?: ReactNode
  hint?: ReactNode
  /** Comma-separated types, as a file field takes them. */
  accept?: string
  multiple?: boolean
  icon?: IconName
  disabled?: boolean
  onFiles: (files: File[]) => void
  children?: ReactNode
}

const carriesFiles = (event: DragEvent) => event.dataTransfer.types.includes('Files')

/** An area that takes dropped files and offers a button to pick them. The caller decides which files it accepts. */
export function DropZone({
  label,
  buttonLabel,
  title,
  hint,
  accept,
  multiple = false,
  icon = 'upload',
  disabled = false,
  onFiles,
  children,
}: DropZoneProps) {
  const field = useRef<HTMLInputElement>(null)
  const [over, setOver] = useState(false)

  function take(list: FileList | null) {
    const files = [...(list ?? [])].slice(0, multiple ? undefined : 1)
    if (files.length && !disabled) onFiles(files)
  }

  function onDragOver(event: DragEvent) {
    if (!carriesFiles(event)) return
    // Also while disabled: otherwise the browser would leave the page and open the file.
    event.preventDefault()
    event.dataTransfer.dropEffect = disabled ? 'none' : 'copy'
    setOver(!disabled)
  }

  function onDragLeave(event: DragEvent<HTMLElement>) {
    if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setOver(false)
  }

  function onDrop(event: DragEvent) {
    if (!carriesFiles(event)) return
    event.preventDefault()
    setOver(false)
    take(event.dataTransfer.files)
  }

  return (
    <div
      className={joinClassNames('qv-drop', over && 'is-over', disabled && 'is-disabled')}
      onDragEnter={onDragOver}
      onDragOver={onDragOver}
      onDragLeave={onDragLeave}
      onDrop={onDrop}
    >
      <Icon name={icon} size={28} />
      {title && <div className="qv-t-label">{title}</div>}
      {hint && <div className="qv-t-caption qv-c-3">{hint}</div>}
      <Button size="sm" variant="secondary" disabled={disabled} onClick={() => field.current?.click()}>
        {buttonLabel}
      </Button>
      {children}
      <input
        ref={field}
        type="file"
        hidden
        aria-label={label}
        accept={accept}
        multiple={multiple}
        disabled={disabled}
        onChange={(event) => {
          take(event.target.files)
          event.target.value = '' // so that the same file can be picked again
        }}
      />
    </div>
  )
}
