import type { ReactNode } from 'react'
import { type ShellModal, useModalStore } from '../core/shellStores'

/** Shows the one dialog that some part of the application asked for. */
export function ModalHost() {
  const { modal, close } = useModalStore()
  return modal && dialogOf(modal, close)
}

function dialogOf(modal: ShellModal, onClose: () => void): ReactNode {
  switch (modal.kind) {
    default:
      return null
  }
}
