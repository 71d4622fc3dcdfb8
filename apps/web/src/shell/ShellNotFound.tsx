import { NotFoundState } from '../core/routes/errorPages'

/** Stands in the content area when an area has no page at the address. */
export function ShellNotFound() {
  return (
    <main className="qv-panel qv-panel--content qv-main shell-center">
      <NotFoundState />
    </main>
  )
}
