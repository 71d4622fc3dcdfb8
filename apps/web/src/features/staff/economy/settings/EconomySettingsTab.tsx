/*
 * Edits the economy settings in one draft with a single footer for saving. The loaded answer
 * supplies the stored setting, from which the card makes its draft. Simple fields are merged in by
 * change, while the mode and the market go through withMode and withMarket, because these can turn
 * other switches off too. Some switches stay locked until a condition holds, but staff who may
 * edit can turn off any switch that is on.
 */
import {
  ECONOMY_BOUNDS,
  ECONOMY_MODES,
  type EconomySettings,
  type StaffSettingsAnswer,
} from '@kelva/contract/staff/settings'
import { Banner, Segmented } from '@kelva/ui'
import { SwitchRow } from '../../../../shell/settingsKit'
import { StaffData, StaffNumberField, useStaffI18n, useStaffPermission } from '../../kit'
import { storedSetting, useStaffSettings } from '../../settings/api'
import { SettingCard, SettingSaveFooter } from '../../settings/SettingCard'
import { useSettingDraft } from '../../settings/useSettingDraft'
import { canSell, withMarket, withMode } from './economyDraft'
import '../../kit/staffGrids.css'

/** In the displayed order. */
const ECONOMY_NUMBER_FIELDS = [
  'monthlyRewardBudgetTry',
  'zelReferenceValueKurus',
  'userDailyCap',
  'userWeeklyCap',
  'lotExpiryDays',
  'multiplierCeilingPercent',
  'inviteHoldDays',
  'epinRedeemMonthlyCap',
  'epinMinAccountAgeDays',
  'riskThreshold',
  'adjustTwoPersonAbove',
  'tryOrderDailyLimit',
  'tryOrderMaxKurus',
  'zelEpinBudgetLockPercent',
] as const satisfies (keyof typeof ECONOMY_BOUNDS)[]

/**
 * Loading is kept apart from the card so that the card's hooks first run when the answer is there,
 * since the draft is made from the stored setting.
 */
export function EconomySettingsTab() {
  const query = useStaffSettings()
  return (
    <StaffData query={query} rows={4}>
      {(answer) => <EconomySettingsCard answer={answer} />}
    </StaffData>
  )
}

function EconomySettingsCard({ answer }: { answer: StaffSettingsAnswer }) {
  const { t } = useStaffI18n()
  const canEdit = useStaffPermission('economy.manage')
  // The setting can be absent from the answer, so it is read with care below, and the fields take
  // their values from the draft.
  const stored = storedSetting(answer, 'economy')
  const setting = useSettingDraft('economy', stored)
  const { draft, setDraft } = setting
  // An answer without this flag counts as not ready, which keeps the sponsored quests locked
  // instead of opening them by default.
  const isSiteReady = answer.sponsoredQuestsSiteReady ?? false
  // Merges into the draft of the present render. Two calls in one event would both start from that
  // draft, and the second would drop the edits of the first, so fields that change together belong
  // in one call.
  const change = (edits: Partial<EconomySettings>) => setDraft({ ...draft, ...edits })
  // The field's name completes both text keys, so a new switch needs a label and a help text under
  // that name.
  const switchTexts = (field: keyof EconomySettings) => ({
    label: t(`economy.settings.fields.${field}`),
    description: t(`economy.settings.help.${field}`),
  })

  // The market can be opened only in a selling mode, and the two switches for codes only while the
  // market is open. The sponsor switch also looks at the stored value: if the site is not ready,
  // the stored value is on and the person has just turned it off, it stays usable, so that the
  // edit can be undone before saving. With the stored value off as well, it is locked. The privacy
  // notice appears in each mode except off, and follows the draft before anything is saved.
  return (
    <SettingCard
      id="setting-economy"
      title={t('economy.settings.title')}
      description={t(canEdit ? 'economy.settings.description' : 'settings.readOnly')}
      setting={stored}
      footer={<SettingSaveFooter draft={setting} canEdit={canEdit} />}
    >
      <div className="staff-economy-mode">
        <Segmented
          label={t('economy.settings.mode')}
          value={draft.mode}
          options={ECONOMY_MODES.map((value) => ({ value, label: t(`economy.modes.${value}`), disabled: !canEdit }))}
          onValueChange={(mode) => setDraft(withMode(draft, mode))}
        />
        <p className="qv-t-caption qv-c-3">{t(`economy.modeHelp.${draft.mode}`)}</p>
      </div>
      {draft.mode !== 'off' && (
        <Banner tone="warning" icon="lock">
          {t('economy.settings.privacyNotice')}
        </Banner>
      )}
      <div className="staff-fields">
        {ECONOMY_NUMBER_FIELDS.map((field) => (
          <StaffNumberField
            key={field}
            label={t(`economy.settings.fields.${field}`)}
            help={t(`economy.settings.help.${field}`)}
            value={draft[field]}
            min={ECONOMY_BOUNDS[field][0]}
            max={ECONOMY_BOUNDS[field][1]}
            disabled={!canEdit}
            onValueChange={(value) => change({ [field]: value })}
          />
        ))}
      </div>
      <SwitchRow
        {...switchTexts('marketEnabled')}
        checked={draft.marketEnabled}
        disabled={!canEdit || !(canSell(draft.mode) || draft.marketEnabled)}
        onChange={(marketEnabled) => setDraft(withMarket(draft, marketEnabled))}
      />
      <SwitchRow
        {...switchTexts('inviteRequiresPhone')}
        checked={draft.inviteRequiresPhone}
        disabled={!canEdit}
        onChange={(inviteRequiresPhone) => change({ inviteRequiresPhone })}
      />
      <SwitchRow
        {...switchTexts('sponsorQuestsEnabled')}
        checked={draft.sponsorQuestsEnabled}
        disabled={!canEdit || !(isSiteReady || draft.sponsorQuestsEnabled || stored?.value.sponsorQuestsEnabled)}
        onChange={(sponsorQuestsEnabled) => change({ sponsorQuestsEnabled })}
      />
      {(!isSiteReady || draft.sponsorQuestsEnabled) && (
        <div data-testid="economy-sponsor-wording">
          <Banner tone="warning" icon="info">
            {t(isSiteReady ? 'economy.settings.sponsorWarning' : 'economy.settings.sponsorSiteWording')}
          </Banner>
        </div>
      )}
      {(['epinTryEnabled', 'zelRedeemEpinEnabled'] as const).map((field) => (
        <SwitchRow
          key={field}
          {...switchTexts(field)}
          checked={draft[field]}
          // A switch that stayed on when a colleague closed the market can still be turned off.
          disabled={!canEdit || !(draft.marketEnabled || draft[field])}
          onChange={(checked) => change({ [field]: checked })}
        />
      ))}
      <SwitchRow
        {...switchTexts('zelEpinRequiresPhone')}
        checked={draft.zelEpinRequiresPhone}
        disabled={!canEdit}
        onChange={(zelEpinRequiresPhone) => change({ zelEpinRequiresPhone })}
      />
    </SettingCard>
  )
}
