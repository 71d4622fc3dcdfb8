import * as Dialog from '@radix-ui/react-dialog'
import type { ReactNode } from 'react'
import { useClosedByBack } from '../frontLayer'
import { keepOpenForComposing } from './composingEscape'
import { useFocusReturn } from './focusReturn'
import { keepOpenForToast } from './insideToast'
import '../components/CommandPalette/CommandPalette.css'
import '../components/Modal/Modal.css'

export interface PaletteLayerProps {
  open: boolean
  onOpenChange?: (open: boolean) => void
  /** For assistive technology only. */
  title: string
  children?: ReactNode
}

/** A palette may open with a scope in its field. What is typed comes after it, not in its place. */
function writeOn(event: Event) {
  const field = (event.currentTarget as HTMLElement).querySelector('input')
  if (!field) return
  event.preventDefault()
  field.focus()
  field.setSelectionRange(field.value.length, field.value.length)
}

/** The dialog around the command palette. Its content exists only while it is open. */
export function PaletteLayer({ open, onOpenChange, title, children }: PaletteLayerProps) {
  const { layerRef, returnFocus } = useFocusReturn(open)
  useClosedByBack(open, () => onOpenChange?.(false))
  return (
    <Dialog.Root open={open} onOpenChange={onOpenChange}>
      <Dialog.Portal>
        <Dialog.Overlay className="qv-scrim" />
        <Dialog.Content
          ref={layerRef}
          className="qv-palette"
          aria-describedby={undefined}
          onOpenAutoFocus={writeOn}
          onCloseAutoFocus={returnFocus}
          onEscapeKeyDown={keepOpenForComposing}
          onInteractOutside={keepOpenForToast}
        >
          <Dialog.Title className="qv-sr">{title}</Dialog.Title>
          {children}
        </Dialog.Content>
      </Dialog.Portal>
    </Dialog.Root>
  )
}
