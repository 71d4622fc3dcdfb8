import { Button, EmptyState } from '@kelva/ui'
import { type ReactNode, useEffect, useRef } from 'react'
import { ApiError } from '../../../core/server/api'
import { useModerationI18n } from '../parts/texts'
import './cases.css'

export const isNotFoundError = (error: unknown): boolean =>
  error instanceof ApiError && (error.status === 404 || error.code === 'NOT_FOUND')

interface CaseFrameProps {
  title: string
  onBack: () => void
  /** Another part of the page takes the focus when it opens. */
  leavesFocus?: boolean
  children: ReactNode
}

/** The head of a case, with the way back to the queue. */
export function CaseFrame({ title, onBack, leavesFocus = false, children }: CaseFrameProps) {
  const { t } = useModerationI18n()
  const heading = useRef<HTMLHeadingElement>(null)
  // Only once: the title changes when the case is loaded, and must not take the focus from elsewhere then.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above.
  useEffect(() => {
    if (!leavesFocus) heading.current?.focus()
  }, [])
  return (
    <div className="mod-case">
      <div className="mod-case-head">
        <Button size="sm" variant="ghost" icon="back" onClick={onBack}>
          {t('case.back')}
        </Button>
        <h2 ref={heading} tabIndex={-1} className="qv-t-h2">
          {title}
        </h2>
      </div>
      {children}
    </div>
  )
}

export function CaseNotFound({ title, onBack }: { title: string; onBack: () => void }) {
  const { t } = useModerationI18n()
  const back = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    // The title is gone, and with it the focus.
    if (document.activeElement === document.body) back.current?.focus()
  }, [])
  return (
    <div className="mod-case">
      <div className="mod-case-head">
        <Button ref={back} size="sm" variant="ghost" icon="back" onClick={onBack}>
          {t('case.back')}
        </Button>
      </div>
      <EmptyState kind="not-found" size={110} headingLevel={2} title={title} description={t('case.notFoundHelp')} />
    </div>
  )
}

/** The course of the case, and beside it, where there is room, the person concerned. */
export function CaseColumns({ side, children }: { side: ReactNode; children: ReactNode }) {
  return (
    <div className="mod-case-columns">
      <div className="mod-case-main">{children}</div>
      <div className="mod-case-side">{side}</div>
    </div>
  )
}
