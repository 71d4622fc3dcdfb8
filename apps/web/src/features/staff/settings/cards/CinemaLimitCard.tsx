/*
 * Edits a single number, the greatest count of community members for cinema, as a draft that is
 * saved from the card's footer.
 */
import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import { StaffNumberField, useStaffI18n } from '../../kit'
import { SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'

/**
 * The same bounds limit the field and fill its help text, so the two cannot disagree; `standard`
 * is used in the help text only.
 */
const { communityMembersMin: min, communityMembersMax: max, communityMembers: standard } = CINEMA_LIMITS

export function CinemaLimitCard({ setting, canEdit }: SettingCardOf<'cinema'>) {
  const { t } = useStaffI18n()
  // Settings are stored as whole values, so the field's handler spreads the draft and replaces
  // only its own number.
  const edit = useSettingDraft('cinema', setting)
  return (
    <SettingCard
      id="setting-cinema"
      title={t('settings.cinema.title')}
      description={t('settings.cinema.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <div className="staff-numbers">
        <StaffNumberField
          label={t('settings.cinema.maxCommunityMembers')}
          help={t('settings.cinema.help', { min, max, standard })}
          value={edit.draft.maxCommunityMembers}
          min={min}
          max={max}
          disabled={!canEdit}
          onValueChange={(maxCommunityMembers) => edit.setDraft({ ...edit.draft, maxCommunityMembers })}
        />
      </div>
    </SettingCard>
  )
}
