import { Skeleton, Spinner } from '@kelva/ui'
import { useEarlyWords } from '@kelva/ui/earlyWords'
import { i18n } from '../texts/i18n'
import '@kelva/ui/components/Panel/Panel.css'
import './placeholders.css'

const rows = (count: number) => Array.from({ length: count }, (_, index) => index)

/** The whole page while it is not known what to show. */
export function BootSpinner() {
  return (
    <div className="boot" role="status" aria-live="polite">
      <Spinner size={22} />
    </div>
  )
}

/** The content area while a page's code or data loads. */
export function ContentSkeleton() {
  useEarlyWords()
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-busy="true" aria-label={i18n.t('shell:loading.content')}>
      {rows(6).map((row) => (
        <div key={row} className="shell-skel-row">
          <Skeleton circle w={40} h={40} />
          <div>
            <Skeleton w={140} h={12} style={{ marginBottom: 8 }} />
            <Skeleton w={`${45 + ((11 * row) % 40)}%`} h={12} />
          </div>
        </div>
      ))}
    </main>
  )
}

export function SidebarSkeleton() {
  return (
    <aside className="qv-panel shell-sidebar" aria-busy="true" aria-label={i18n.t('shell:loading.sidebar')}>
      {rows(9).map((bar) => (
        <Skeleton key={bar} w={`${60 + ((17 * bar) % 35)}%`} h={14} />
      ))}
    </aside>
  )
}

/** The signed-in frame while its code loads. */
export function ShellSkeleton() {
  return (
    <div className="qv-app qv-root shell is-loading">
      <div className="qv-app-body shell-body">
        <div id="shell-nav" className="shell-nav">
          <div className="qv-rail" aria-hidden="true">
            {rows(5).map((square) => (
              <Skeleton key={square} w={44} h={44} r="var(--radius-lg)" />
            ))}
          </div>
          <SidebarSkeleton />
        </div>
        <div className="shell-content">
          <ContentSkeleton />
        </div>
      </div>
    </div>
  )
}
