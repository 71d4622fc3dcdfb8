import { NotFoundState } from '../core/routes/errorPages'
import './shell.css'

/** Stands in the place of a page that is not there, with the frame around it. */
export function ShellNotFound() {
  return (
    <main className="qv-panel qv-panel--content qv-main shell-center">
      <NotFoundState />
    </main>
  )
}
