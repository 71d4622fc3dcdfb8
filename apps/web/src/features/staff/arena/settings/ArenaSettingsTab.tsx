/*
 * Edits the arena settings as one draft that a switch, the region list, the whole-number fields
 * and the weight fields share. The query's answer yields the stored setting, useSettingDraft turns
 * it into a draft, and each control hands back a complete new settings object, which the footer
 * can then save. The group tables decide which number fields appear and in what order, while their
 * limits come from the arena bounds. Without the permission arena.manage the same values are
 * shown, but the controls are disabled.
 */
import { ARENA_LIMITS } from '@kelva/contract/arena'
import { ARENA_BOUNDS, type ArenaSettings, type LabelledCode, type StaffSetting } from '@kelva/contract/staff/settings'
import { toCode } from '@kelva/shared/folding'
import { Banner, Button, Input } from '@kelva/ui'
import { type ReactNode, useId } from 'react'
import { SwitchRow } from '../../../../shell/settingsKit'
import { StaffData, StaffNumberField, useStaffI18n, useStaffPermission } from '../../kit'
import { storedSetting, useStaffSettings } from '../../settings/api'
import { SettingCard, SettingSaveFooter } from '../../settings/SettingCard'
import { useSettingDraft } from '../../settings/useSettingDraft'
import { WeightField } from './WeightField'
import { ARENA_WEIGHT_GROUPS, weightOf, withWeight } from './weights'
import '../../kit/staffGrids.css'
import '../staffArena.css'

/** Whole numbers, in the displayed order. */
const ARENA_SETTING_GROUPS = {
  rooms: [
    'listingMinutes',
    'sessionEndedOpenMinutes',
    'sessionEmptyEndMinutes',
    'sessionMaxHours',
    'leftEarlyMinutes',
    'guestsMax',
  ],
  queue: ['readyCheckSeconds', 'ticketWidenPromptMinutes', 'ticketExpireMinutes'],
  trust: [
    'ratingWindowHours',
    'minOverlapSeconds',
    'pairRatingDays',
    'noRematchDays',
    'trustMinRatings',
    'lowTrustBelow',
    'newPlayerMaxMinTrust',
    'reviewSessions',
    'reviewDays',
  ],
  squads: ['squadMax', 'squadInviteHours', 'recentTeammateDays'],
} as const satisfies Record<string, readonly (keyof typeof ARENA_BOUNDS)[]>

/**
 * The card is built from the query's answer, so its draft starts with stored values and not with a
 * loading state. The answer may lack an arena entry; the card accepts undefined for that case and
 * passes it on to the draft hook.
 */
export function ArenaSettingsTab() {
  const query = useStaffSettings()
  return (
    <StaffData query={query} rows={4}>
      {(answer) => <ArenaSettingsCard stored={storedSetting(answer, 'arena')} />}
    </StaffData>
  )
}

function ArenaSettingsCard({ stored }: { stored: StaffSetting<'arena'> | undefined }) {
  const { t } = useStaffI18n()
  // This one flag disables the inputs, removes the region buttons, replaces the description with
  // the read-only text and is passed on to the footer. A new control here has to take it into
  // account as well.
  const canEdit = useStaffPermission('arena.manage')
  const setting = useSettingDraft('arena', stored)
  const { draft, setDraft } = setting
  // Merges only the top level into the draft of the current render. A nested value such as regions
  // must therefore be passed whole, and edits that belong together go into one call, because a
  // second call before the next render would start from the same old draft. The weight fields go
  // through withWeight instead, since their keys can point into a group or list, as in
  // "scoreWeights.rank".
  const change = (edits: Partial<ArenaSettings>) => setDraft({ ...draft, ...edits })
  return (
    <SettingCard
      id="setting-arena"
      title={t('arena.settings.title')}
      description={t(canEdit ? 'arena.settings.description' : 'settings.readOnly')}
      setting={stored}
      footer={<SettingSaveFooter draft={setting} canEdit={canEdit} />}
    >
      <SwitchRow
        label={t('arena.settings.teenPool')}
        description={t('arena.settings.teenPoolHelp')}
        checked={draft.teenPool}
        disabled={!canEdit}
        onChange={(teenPool) => change({ teenPool })}
      />
      {draft.teenPool && (
        <Banner tone="warning" icon="warning">
          {t('arena.settings.teenPoolWarning')}
        </Banner>
      )}
      <Regions regions={draft.regions} canEdit={canEdit} onChange={(regions) => change({ regions })} />
      {Object.entries(ARENA_SETTING_GROUPS).map(([group, fields]) => (
        <FieldGroup key={group} title={t(`arena.settings.groups.${group}`)}>
          {fields.map((field) => (
            <StaffNumberField
              key={field}
              label={t(`arena.settings.fields.${field}`)}
              help={t(`arena.settings.help.${field}`)}
              value={draft[field]}
              min={ARENA_BOUNDS[field][0]}
              max={ARENA_BOUNDS[field][1]}
              disabled={!canEdit}
              onValueChange={(value) => change({ [field]: value })}
            />
          ))}
        </FieldGroup>
      ))}
      {Object.entries(ARENA_WEIGHT_GROUPS).map(([group, fields]) => (
        <FieldGroup
          key={group}
          title={t(`arena.settings.groups.${group}`)}
          help={t(`arena.settings.groupHelp.${group}`)}
        >
          {fields.map((field) => (
            <WeightField
              key={field.key}
              label={t(`arena.settings.fields.${field.key}`)}
              field={field}
              value={weightOf(draft, field.key)}
              disabled={!canEdit}
              onChange={(value) => setDraft(withWeight(draft, field.key, value))}
            />
          ))}
        </FieldGroup>
      ))}
    </SettingCard>
  )
}

/**
 * The generated id ties the heading to its section, so each group has its own accessible name
 * although this component appears several times on the page. The weight groups pass a help text;
 * the whole-number groups have none.
 */
function FieldGroup({ title, help, children }: { title: string; help?: string; children: ReactNode }) {
  const id = useId()
  return (
    <section aria-labelledby={id} className="staff-arena-block">
      <h3 id={id} className="qv-t-label">
        {title}
      </h3>
      {help && <p className="qv-t-caption qv-c-3">{help}</p>}
      <div className="staff-fields">{children}</div>
    </section>
  )
}

interface RegionsProps {
  regions: LabelledCode[]
  canEdit: boolean
  /**
   * Receives the complete new list, not the single edited region; the list passed in as regions is
   * never changed in place.
   */
  onChange: (regions: LabelledCode[]) => void
}

function Regions({ regions, canEdit, onChange }: RegionsProps) {
  const { t } = useStaffI18n()
  const titleId = useId()
  // Finds the region by its place, because codes can be empty or equal while somebody is typing.
  // With three regions, edit(1, x) gives a new list with x in the middle and the other two objects
  // unchanged.
  const edit = (place: number, edited: LabelledCode) =>
    onChange(regions.map((region, index) => (index === place ? edited : region)))
  // The buttons below work at the end of the list: adding appends a region with an empty code and
  // empty names until regionsMax is reached, and removing takes the last one but stops at a single
  // region.
  return (
    <section aria-labelledby={titleId} className="staff-arena-block">
      <h3 id={titleId} className="qv-t-label">
        {t('arena.settings.regions')}
      </h3>
      {regions.map((region, index) => {
        const { code, label } = region
        // Spread first into each input, so that a later property wins: the code field lowers the
        // length to 4, while both names keep 60.
        const field = { maxLength: 60, disabled: !canEdit }
        // The index is the key because the code changes with typing; a key made from it would
        // remount the row and lose the focus. This works as long as rows are added and removed
        // only at the end.
        return (
          <div key={index} className="staff-arena-region">
            <Input
              {...field}
              aria-label={t('arena.settings.regionCode')}
              placeholder={t('arena.settings.regionCode')}
              value={code}
              maxLength={4}
              onChange={({ target }) => edit(index, { ...region, code: toCode(target.value).toUpperCase() })}
            />
            <Input
              {...field}
              aria-label={t('arena.settings.regionTr')}
              placeholder={t('arena.settings.regionTr')}
              value={label.tr}
              onChange={({ target }) => edit(index, { ...region, label: { ...label, tr: target.value } })}
            />
            <Input
              {...field}
              aria-label={t('arena.settings.regionEn')}
              placeholder={t('arena.settings.regionEn')}
              value={label.en}
              onChange={({ target }) => edit(index, { ...region, label: { ...label, en: target.value } })}
            />
          </div>
        )
      })}
      {canEdit && (
        <span className="staff-cell">
          <Button
            size="sm"
            variant="secondary"
            disabled={regions.length >= ARENA_LIMITS.regionsMax}
            onClick={() => onChange([...regions, { code: '', label: { tr: '', en: '' } }])}
          >
            {t('arena.settings.addRegion')}
          </Button>
          <Button
            size="sm"
            variant="ghost"
            disabled={regions.length <= 1}
            onClick={() => onChange(regions.slice(0, -1))}
          >
            {t('arena.settings.removeRegion')}
          </Button>
        </span>
      )}
    </section>
  )
}
