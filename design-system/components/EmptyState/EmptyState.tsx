import { createElement, type ReactNode, useEffect, useState } from 'react'
import type { IllustrationKind } from '../../art/illustrations'
import { useFirstText } from '../../firstLocale'
import { joinClassNames } from '../../joinClassNames'
import './EmptyState.css'

type Illustrations = typeof import('../../art/illustrations')['ILLUSTRATIONS']

// The drawings are needed rarely and never by the first paint.
let illustrations: Illustrations | null = null

function useIllustrations(): Illustrations | null {
  const [loaded, setLoaded] = useState(illustrations)
  useEffect(() => {
    if (loaded) return
    let current = true
    import('../../art/illustrations').then(
      (module) => {
        illustrations = module.ILLUSTRATIONS
        if (current) setLoaded(illustrations)
      },
      () => {}, // the placeholder keeps the place; the next empty state tries again
    )
    return () => {
      current = false
    }
  }, [loaded])
  return loaded
}

export interface EmptyStateProps {
  /** Chooses the illustration and, where none are given, the title and the description. */
  kind?: IllustrationKind
  /** Drawn in place of the kind's illustration; `null` for none. */
  illustration?: ReactNode
  title?: ReactNode
  /** `null` for none. */
  description?: ReactNode
  action?: ReactNode
  /** Width of the illustration. */
  size?: number
  headingLevel?: 1 | 2 | 3 | 4 | 5 | 6
  className?: string
}

/** What a list or page shows when there is nothing to show. */
export function EmptyState({
  kind,
  illustration,
  title,
  description,
  action,
  size = 160,
  headingLevel = 2,
  className,
}: EmptyStateProps) {
  const text = useFirstText()
  const shownTitle = title ?? (kind && text(`empty.${kind}.title`))
  const shownDescription = description === undefined && kind ? text(`empty.${kind}.description`) : description
  const art = illustration === undefined ? kind && <KindIllustration kind={kind} size={size} /> : illustration

  return (
    <div className={joinClassNames('qv-empty', className)}>
      {art && <div className="qv-empty-art">{art}</div>}
      {shownTitle && createElement(`h${headingLevel}`, { className: 'qv-empty-title' }, shownTitle)}
      {shownDescription && <p className="qv-empty-desc">{shownDescription}</p>}
      {action && <div className="qv-empty-action">{action}</div>}
    </div>
  )
}

function KindIllustration({ kind, size }: { kind: IllustrationKind; size: number }) {
  const Drawing = useIllustrations()?.[kind]
  if (Drawing) return <Drawing size={size} />
  return <div aria-hidden="true" style={{ width: size, height: Math.round(size * 0.75) }} />
}
