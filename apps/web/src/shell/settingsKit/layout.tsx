import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button, Skeleton } from '@kelva/ui'
import { type ReactNode, useEffect, useRef } from 'react'
import { Link, useLocation } from 'react-router'
import { useApiErrorText } from '../../core/server/errorTexts'
import { useCommunitySettingsI18n } from '../parts/texts'
import './settingsKit.css'

export interface SettingsBlockProps {
  title?: ReactNode
  description?: ReactNode
  /** Shown at the end of the head. */
  actions?: ReactNode
  /** A link whose address ends with it leads to this block. */
  id?: string
  children?: ReactNode
}

/** A titled block of a settings section. If a row disappears with its own button, the focus goes to the next row. */
export function SettingsBlock({ title, description, actions, id, children }: SettingsBlockProps) {
  const titleId = id && `${id}-title`
  const block = useRef<HTMLElement>(null)
  const { hash } = useLocation()
  useEffect(() => {
    const part = block.current
    if (!id || !part || hash !== `#${id}`) return
    // Blocks above it may still be loading. Whoever does something meanwhile is not moved again.
    part.scrollIntoView()
    const observer = new MutationObserver(() => part.scrollIntoView())
    observer.observe(part.parentElement!, { childList: true, subtree: true })
    const stop = () => observer.disconnect()
    const acts = ['wheel', 'pointerdown', 'keydown'] as const
    for (const act of acts) window.addEventListener(act, stop)
    return () => {
      stop()
      for (const act of acts) window.removeEventListener(act, stop)
    }
  }, [id, hash])
  return (
    <section ref={block} id={id} className="cs-block" aria-labelledby={title ? titleId : undefined}>
      {(title || actions) && (
        <div className="cs-block-head">
          <div className="cs-block-heading">
            {title && (
              <h2 id={titleId} className="qv-t-h3 cs-block-title">
                {title}
              </h2>
            )}
            {description && <p className="qv-t-sm qv-c-3 cs-block-desc">{description}</p>}
          </div>
          {actions && <div className="cs-block-actions">{actions}</div>}
        </div>
      )}
      {children}
    </section>
  )
}

export interface SettingRowProps {
  label: ReactNode
  description?: ReactNode
  control: ReactNode
  /** The id of a control that a press on the text operates too. */
  controlId?: string
}

/** A setting with its control at the end of the row. */
export function SettingRow({ label, description, control, controlId }: SettingRowProps) {
  const Text = controlId ? 'label' : 'div'
  return (
    <div className="cs-toggle">
      <Text className="cs-toggle-text" htmlFor={controlId}>
        <span className="qv-t-label">{label}</span>
        {description && <span className="qv-t-caption qv-c-3">{description}</span>}
      </Text>
      {control}
    </div>
  )
}

export function SettingsSkeleton({ rows = 5, avatars = false }: { rows?: number; avatars?: boolean }) {
  const { t } = useCommunitySettingsI18n()
  return (
    <div className="cs-skeleton" role="status" aria-busy="true" aria-label={t('states.loading')}>
      {Array.from({ length: rows }, (_, i) => (
        <div key={i} className="cs-skeleton-row">
          {avatars && <Skeleton circle w={32} h={32} />}
          <div className="cs-skeleton-bars">
            <Skeleton w={`${30 + ((23 * i) % 40)}%`} h={12} style={{ marginBottom: 8 }} />
            <Skeleton w={`${55 + ((13 * i) % 35)}%`} h={10} />
          </div>
        </div>
      ))}
    </div>
  )
}

interface LoadErrorCalloutProps {
  error: unknown
  onRetry: () => void
  /** For sections with words of their own for what can go wrong. */
  errorText?: (error: unknown) => string
}

/** Says why a section could not be loaded and offers another try. */
export function LoadErrorCallout({ error, onRetry, errorText }: LoadErrorCalloutProps) {
  const { t } = useCommunitySettingsI18n()
  const usualText = useApiErrorText()
  return (
    <Banner
      tone="danger"
      icon="warning"
      action={
        <Button size="sm" variant="secondary" icon="refresh" onClick={onRetry}>
          {t('states.retry')}
        </Button>
      }
    >
      {`${t('states.loadFailed')} ${(errorText ?? usualText)(error)}`}
    </Banner>
  )
}

interface LoadedDataProps<Data> {
  query: { data: Data | undefined; error: unknown; refetch: () => unknown }
  /** The number of rows in the placeholder. */
  rows?: number
  avatars?: boolean
  children: (data: Data) => ReactNode
}

/** Draws what a section has read of the server, or that it is loading or could not be loaded. */
export function LoadedData<Data>({ query, rows, avatars, children }: LoadedDataProps<Data>) {
  if (query.data !== undefined) return children(query.data)
  if (query.error) return <LoadErrorCallout error={query.error} onRetry={query.refetch} />
  return <SettingsSkeleton rows={rows} avatars={avatars} />
}

export interface SettingsSectionLinkProps {
  communityId: Snowflake
  section: string
  className?: string
  children?: ReactNode
}

/** Links to another section of a community's settings without adding a step to the history. */
export function SettingsSectionLink({ communityId, section, className, children }: SettingsSectionLinkProps) {
  const { state } = useLocation()
  return (
    <Link to={`/c/${communityId}/settings/${section}`} replace state={state} className={className}>
      {children}
    </Link>
  )
}
