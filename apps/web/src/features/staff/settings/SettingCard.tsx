import type { SettingKey, StaffSetting } from '@kelva/contract/staff/settings'
import { Banner, Button } from '@kelva/ui'
import { type ReactNode, useEffect } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import { MISSING, StaffPanel, useStaffI18n } from '../kit'
import type { SettingDraft } from './useSettingDraft'
import './settingCard.css'

interface SettingCardProps {
  id: string
  title: ReactNode
  description?: ReactNode
  /** Shown beside the heading. */
  badges?: ReactNode
  setting: Pick<Partial<StaffSetting>, 'updatedAt' | 'updatedBy'> | undefined
  footer: ReactNode
  children: ReactNode
}

/** One platform setting, with the person who changed it last. */
export function SettingCard({ id, title, description, badges, setting, footer, children }: SettingCardProps) {
  const { t } = useStaffI18n()
  return (
    <StaffPanel id={id} title={title} description={description} actions={badges}>
      {children}
      <div className="staff-card-foot">
        <span className="qv-t-caption qv-c-3">
          {setting?.updatedAt ? (
            <>
              {t('settings.updated', { name: setting.updatedBy?.displayName ?? MISSING })}{' '}
              <RelativeTime date={setting.updatedAt} />
            </>
          ) : (
            t('settings.default')
          )}
        </span>
        {footer}
      </div>
    </StaffPanel>
  )
}

interface SettingSaveFooterProps {
  draft: Pick<SettingDraft<SettingKey>, 'dirty' | 'busy' | 'error' | 'save' | 'reset'>
  canEdit: boolean
  /** Whether the draft is valid. */
  canSave?: boolean
  /** For the save button. */
  testId?: string
}

export function SettingSaveFooter({ draft, canEdit, canSave = true, testId }: SettingSaveFooterProps) {
  const { t } = useStaffI18n()
  const { dirty, busy, error, save, reset } = draft
  const isOrphaned = dirty && !canEdit
  useEffect(() => {
    // When the right is lost while editing, the typed value must not look like the stored one.
    if (isOrphaned) reset()
  }, [isOrphaned, reset])
  if (!canEdit) return null
  return (
    <div className="staff-card-actions">
      {error && (
        <p role="alert" className="dialog-error">
          {error}
        </p>
      )}
      <Button size="sm" variant="ghost" disabled={!dirty || busy} onClick={reset}>
        {t('actions.reset')}
      </Button>
      {/* Number fields recognise the save button by its type. */}
      <Button
        type="submit"
        size="sm"
        disabled={!dirty || !canSave}
        loading={busy}
        data-testid={testId}
        onClick={() => void save()}
      >
        {t('actions.save')}
      </Button>
    </div>
  )
}

/** Warns that this change needs a second person, if it does. */
export function RelaxNote({ show }: { show: boolean }) {
  const { t } = useStaffI18n()
  return (
    show && (
      <Banner tone="warning" icon="info">
        {t('settings.relaxNote')}
      </Banner>
    )
  )
}
