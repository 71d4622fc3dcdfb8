/*
 * Edits the banner for all users: its switch, its tone and its message in two languages, with a
 * preview of the Turkish text. All controls write to one draft and are saved together.
 * `saveSetting` counts the banner as in effect while `enabled` is true, and refuses a save if a
 * colleague's switch would publish a text drafted with the banner off.
 */
import { BANNER_TONES } from '@kelva/contract/staff/settings'
import { Banner, Segmented } from '@kelva/ui'
import { ANNOUNCEMENT_TONES as BANNER_PREVIEW_TONES } from '../../../../core/server/platformConfig'
import { SettingRow, SwitchRow } from '../../../../shell/settingsKit'
import { useStaffI18n } from '../../kit'
import { SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'
import { MessageFields } from './MessageFields'

export function MaintenanceBannerCard({ setting, canEdit }: SettingCardOf<'maintenanceBanner'>) {
  const { t } = useStaffI18n()
  // The preview depends on the Turkish message alone, so it shows while the switch is off, and an
  // English message by itself brings up none. The text changes with each key typed, which a live
  // region would announce again and again; hence `live="off"`.
  const edit = useSettingDraft('maintenanceBanner', setting)
  const { draft, setDraft } = edit
  return (
    <SettingCard
      id="setting-banner"
      title={t('settings.banner.title')}
      description={t('settings.banner.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <SwitchRow
        label={t('settings.banner.enabled')}
        checked={draft.enabled}
        disabled={!canEdit}
        onChange={(enabled) => setDraft({ ...draft, enabled })}
      />
      <SettingRow
        label={t('settings.banner.tone')}
        control={
          <Segmented
            label={t('settings.banner.tone')}
            value={draft.tone}
            options={BANNER_TONES.map((tone) => ({
              value: tone,
              label: t(`settings.banner.tones.${tone}`),
              disabled: !canEdit,
            }))}
            onValueChange={(tone) => setDraft({ ...draft, tone })}
          />
        }
      />
      <MessageFields
        labels={{ tr: t('settings.banner.messageTr'), en: t('settings.banner.messageEn') }}
        value={draft.message}
        disabled={!canEdit}
        onChange={(message) => setDraft({ ...draft, message })}
      />
      {draft.message.tr && (
        <div className="staff-preview">
          <span className="qv-t-caption qv-c-3">{t('settings.banner.preview')}</span>
          <Banner tone={BANNER_PREVIEW_TONES[draft.tone]} icon={draft.tone === 'info' ? 'info' : 'warning'} live="off">
            <span lang="tr">{draft.message.tr}</span>
          </Banner>
        </div>
      )}
    </SettingCard>
  )
}
