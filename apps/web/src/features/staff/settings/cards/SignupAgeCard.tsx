/*
 * Picks the minimum age for signing up from a fixed row of ages, and shows a note when the draft
 * relaxes the value in force.
 */
import { isRelaxingChange, SIGNUP_AGE } from '@kelva/contract/staff/settings'
import { Segmented } from '@kelva/ui'
import { SettingRow } from '../../../../shell/settingsKit'
import { useStaffI18n } from '../../kit'
import { valueInForce } from '../api'
import { RelaxNote, SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'

/**
 * No other age can be picked here, and a stored age outside this list would match none of the
 * options.
 */
const SIGNUP_AGE_CHOICES = [15, 16, 17, 18] as const

export function SignupAgeCard({ setting, canEdit }: SettingCardOf<'signupAge'>) {
  const { t } = useStaffI18n()
  const edit = useSettingDraft('signupAge', setting)
  // The options work with strings, so the age becomes text for the control and a number again in
  // the handler: 16, '16', 16. Without `Number` the draft would hold a string, which would no
  // longer equal the stored number.
  const { draft, setDraft } = edit
  return (
    <SettingCard
      id="setting-signup-age"
      title={t('settings.signupAge.title')}
      description={t('settings.signupAge.description', SIGNUP_AGE)}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <SettingRow
        label={t('settings.signupAge.minAge')}
        description={t('settings.signupAge.help', SIGNUP_AGE)}
        control={
          <Segmented
            label={t('settings.signupAge.minAge')}
            value={String(draft.minAge)}
            options={SIGNUP_AGE_CHOICES.map((age) => ({
              value: String(age),
              label: t('settings.signupAge.choice', { age }),
              disabled: !canEdit,
            }))}
            onValueChange={(age) => setDraft({ ...draft, minAge: Number(age) })}
          />
        }
      />
      <RelaxNote show={canEdit && isRelaxingChange('signupAge', valueInForce(setting, 'signupAge'), draft)} />
    </SettingCard>
  )
}
