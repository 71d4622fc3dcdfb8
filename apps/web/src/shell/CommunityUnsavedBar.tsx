import { Button } from '@kelva/ui'
import { useRef } from 'react'
import { useI18nNamespace } from '../core/texts/i18n'
import { useFocusBack } from './parts/useFocusBack'
import { useOwnFailure } from './parts/useOwnFailure'
import './communityUnsavedBar.css'

interface CommunityUnsavedBarProps {
  /** Somebody has just tried to leave. */
  shaking: boolean
  saving: boolean
  /** Saving would overwrite what somebody else has changed meanwhile. */
  isOvertaken?: boolean
  /** Why the last save failed. */
  error: string | null
  onReset: () => void
  onSave: () => void
}

/** Floats over a page that has unsaved changes. */
export function CommunityUnsavedBar({
  shaking,
  saving,
  isOvertaken = false,
  onReset,
  onSave,
  ...props
}: CommunityUnsavedBarProps) {
  const { t } = useI18nNamespace('community')
  const error = useOwnFailure(props.error)
  const bar = useRef<HTMLElement>(null)
  useFocusBack(bar)
  return (
    <section ref={bar} className={`unsaved-bar ${shaking ? 'is-shaking' : ''}`} aria-label={t('unsaved.label')}>
      <span role="status" className="unsaved-bar-text">
        {error ?? t(isOvertaken ? 'common:overtaken' : 'unsaved.text')}
      </span>
      <Button variant="ghost" size="sm" disabled={saving} onClick={onReset}>
        {t('unsaved.reset')}
      </Button>
      <Button variant="success" size="sm" loading={saving} onClick={onSave}>
        {t('unsaved.save')}
      </Button>
    </section>
  )
}
