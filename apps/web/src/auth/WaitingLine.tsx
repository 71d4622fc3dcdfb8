import { Spinner } from '@kelva/ui'
import type { ReactNode } from 'react'

/** Says what the screen is waiting for. */
export function WaitingLine({ children }: { children: ReactNode }) {
  return (
    <div className="auth-waiting" role="status" aria-live="polite">
      <span aria-hidden="true">
        <Spinner size={16} />
      </span>
      {children}
    </div>
  )
}
