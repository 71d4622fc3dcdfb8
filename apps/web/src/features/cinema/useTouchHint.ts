import { isTouchPointer, useToast } from '@kelva/ui'
import type { PointerEvent } from 'react'

/** Says to a finger what a tooltip says to the mouse and the keyboard: fingers open none. */
export function useTouchHint(hint: string): (event: PointerEvent) => void {
  const { toast } = useToast()
  return (event) => {
    if (isTouchPointer(event)) toast({ id: 'cinema-hint', tone: 'info', title: hint })
  }
}
