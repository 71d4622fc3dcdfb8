import { Button, joinClassNames } from '@kelva/ui/index'
import { useLayoutEffect, useRef } from 'react'
import { useCommunitySettingsI18n } from './texts'
import { useDirtyStore } from './unsaved'
import { useFocusBack } from './useFocusBack'
import { useOwnFailure } from './useOwnFailure'
import './unsavedBar.css'

export interface UnsavedBarProps {
  visible: boolean
  onReset: () => void
  onSave: () => void
  saving?: boolean
  canSave?: boolean
  /** Saving would overwrite what somebody else has changed meanwhile. */
  isOvertaken?: boolean
  error?: string | null
}

/** Offers to save or drop a section's edits, and shakes when the user tries to leave them behind. */
export function UnsavedBar({ visible, ...props }: UnsavedBarProps) {
  return visible && <Bar {...props} />
}

function Bar({
  onReset,
  onSave,
  saving = false,
  canSave = true,
  isOvertaken = false,
  ...props
}: Omit<UnsavedBarProps, 'visible'>) {
  const { t } = useCommunitySettingsI18n()
  const alert = useDirtyStore((state) => state.alert)
  const error = useOwnFailure(props.error)
  const bar = useRef<HTMLElement>(null)

  useLayoutEffect(() => {
    // The bar comes up with the first letter, perhaps over the field in which somebody writes.
    const field = document.activeElement
    if (field?.closest('.cs-block')) field.scrollIntoView({ block: 'nearest' })
  }, [])

  useFocusBack(bar)

  useLayoutEffect(() => {
    if (alert === 0 || !bar.current) return
    bar.current.classList.remove('is-shaking')
    bar.current.getBoundingClientRect() // an animation restarts only after the browser has seen it removed
    bar.current.classList.add('is-shaking')
  }, [alert])

  return (
    <section
      ref={bar}
      aria-label={t('unsaved.region')}
      data-testid="unsaved-bar"
      className={joinClassNames('cs-unsaved', alert > 0 && 'is-alert')}
    >
      <div className="cs-unsaved-text">
        <div role="status" aria-live="assertive">
          {t(alert > 0 ? 'unsaved.careful' : 'unsaved.message')}
        </div>
        {isOvertaken && (
          <div role="status" className="cs-unsaved-note">
            {t('common:overtaken')}
          </div>
        )}
        {error && (
          <div role="alert" className="cs-unsaved-error">
            {error}
          </div>
        )}
      </div>
      <Button variant="ghost" size="sm" disabled={saving} onClick={onReset}>
        {t('unsaved.reset')}
      </Button>
      <Button size="sm" loading={saving} disabled={!canSave} onClick={onSave}>
        {t('unsaved.save')}
      </Button>
    </section>
  )
}
