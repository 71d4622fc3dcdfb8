import { NotFoundState } from '../core/routes/errorPages'
import './shell.css'

/** Shown instead of a missing page, with the frame around it. */
export function ShellNotFound() {
  return (
    <main className="qv-panel qv-panel--content qv-main shell-center">
      <NotFoundState />
    </main>
  )
}
