/*
 * Turns the feedback bubble on or off, and warns when the server's environment has disabled it.
 */
import { Banner } from '@kelva/ui'
import { SwitchRow } from '../../../../shell/settingsKit'
import { useStaffI18n } from '../../kit'
import { useStaffSettings } from '../api'
import { SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'

export function FeedbackBubbleCard({ setting, canEdit }: SettingCardOf<'feedback'>) {
  const { t } = useStaffI18n()
  // The environment flag belongs to the whole answer, not to this setting, so the card reads the
  // same query as the page. Without an answer the flag is undefined and no banner appears. The
  // banner does not lock the switch.
  const { data } = useStaffSettings()
  const edit = useSettingDraft('feedback', setting)
  const { draft, setDraft } = edit
  return (
    <SettingCard
      id="setting-feedback"
      title={t('settings.feedback.title')}
      description={t('settings.feedback.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <SwitchRow
        label={t('settings.feedback.enabled')}
        checked={draft.enabled}
        disabled={!canEdit}
        onChange={(enabled) => setDraft({ ...draft, enabled })}
      />
      {data?.feedbackEnvDisabled && (
        <Banner tone="warning" icon="warning">
          {t('settings.feedback.offByServer')}
        </Banner>
      )}
    </SettingCard>
  )
}
