import * as Dialog from '@radix-ui/react-dialog'
import type { ReactNode } from 'react'
import { keepOpenForToast } from './insideToast'
import '../components/Modal/Modal.css'

export interface PaletteLayerProps {
  open: boolean
  onOpenChange?: (open: boolean) => void
  /** For assistive technology only. */
  title: string
  children?: ReactNode
}

/** The dialog around the command palette. Its content exists only while it is open. */
export const PaletteLayer = ({ open, onOpenChange, title, children }: PaletteLayerProps) => (
  <Dialog.Root open={open} onOpenChange={onOpenChange}>
    <Dialog.Portal>
      <Dialog.Overlay className="qv-scrim" />
      <Dialog.Content className="qv-palette" aria-describedby={undefined} onInteractOutside={keepOpenForToast}>
        <Dialog.Title className="qv-sr">{title}</Dialog.Title>
        {children}
      </Dialog.Content>
    </Dialog.Portal>
  </Dialog.Root>
)
