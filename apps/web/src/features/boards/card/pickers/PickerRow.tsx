import { Icon } from '@kelva/ui'
import type { ReactNode } from 'react'
import './pickers.css'

interface PickerRowProps {
  isChosen: boolean
  onToggle: (chosen: boolean) => void
  children: ReactNode
}

/** One option of a picker that allows several. */
export function PickerRow({ isChosen, onToggle, children }: PickerRowProps) {
  return (
    <button type="button" className="board-pick" aria-pressed={isChosen} onClick={() => onToggle(!isChosen)}>
      {children}
      {isChosen && <Icon name="check" size={16} />}
    </button>
  )
}
