/*
 * Edits what a matching rule does: block the message, send an alert, or give the author a timeout.
 * Values live in the `draft` passed from above, and each control reports its change through
 * `update`, while `errorOf` supplies the error for a field by its name. Each action is a switch
 * that reveals its own settings while it is on. The choice of a custom duration is also held by
 * the parent, next to the draft, because the number of seconds alone cannot express it.
 */
import { AUTOMOD_LIMITS, MAX_TIMEOUT_SECONDS } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { MIN_TIMEOUT_SECONDS, TIMEOUT_PRESETS } from '@kelva/contract/timeouts'
import { Input, SelectField } from '@kelva/ui'
import type { ReactNode } from 'react'
import { NumberField } from '../../../shell/parts/NumberField'
import { SettingsBlock, SwitchRow } from '../../../shell/settingsKit'
import { ChannelSelectOptions, useChannelsOfTypes, WEBHOOK_CHANNEL_TYPES } from '../../administration'
import { useSafetyI18n } from '../safety/texts'
import { autoModFieldId, type RuleFieldsProps } from './fields'
import { formatAutoModDuration } from './summaries'

/**
 * The draft stores seconds while the custom field is labelled in minutes; this converts the limits
 * and is the field's `unit`.
 */
const MINUTE_SEC = 60
/**
 * Shares the select with the presets, whose values are numbers, so it cannot be mistaken for a
 * duration.
 */
const CUSTOM = 'custom'

interface TimeoutMode {
  /** The user enters their own duration. */
  isCustomTimeout: boolean
  /**
   * Called with true when the custom entry is picked and with false when a preset is picked.
   */
  onCustomTimeout: (isCustom: boolean) => void
}

/** What happens to a message that matches the rule, and to its author. */
export function ActionsBlock({
  communityId,
  isCustomTimeout,
  onCustomTimeout,
  ...fields
}: RuleFieldsProps & TimeoutMode & { communityId: Snowflake }) {
  const { t } = useSafetyI18n()
  const { draft, update, errorOf } = fields
  // Belongs to the group of actions as a whole, so it is shown below the three switches and not
  // beside one of them.
  const listError = errorOf('actions')
  return (
    <SettingsBlock id="am-actions" title={t('editor.actionsTitle')} description={t('editor.actionsHelp')}>
      <div id={autoModFieldId('actions')} role="group" aria-label={t('editor.actionsTitle')} className="mod-actions">
        <AutoModActionToggle
          on={draft.blockMessage}
          label={t('editor.block.label')}
          description={t('editor.block.description')}
          onToggle={(blockMessage) => update({ blockMessage })}
        >
          <div id={autoModFieldId('customMessage')}>
            <Input
              label={t('editor.block.customMessage')}
              placeholder={t('editor.block.customMessagePlaceholder')}
              maxLength={AUTOMOD_LIMITS.customMessage}
              autoComplete="off"
              value={draft.customMessage}
              onChange={(event) => update({ customMessage: event.target.value })}
              error={errorOf('customMessage')}
            />
          </div>
        </AutoModActionToggle>
        <AutoModActionToggle
          on={draft.sendAlert}
          label={t('editor.alert.label')}
          description={t('editor.alert.description')}
          onToggle={(sendAlert) => update({ sendAlert })}
        >
          <AlertChannelField {...fields} communityId={communityId} />
        </AutoModActionToggle>
        <AutoModActionToggle
          on={draft.timeout}
          label={t('editor.timeout.label')}
          description={t('editor.timeout.description')}
          onToggle={(timeout) => update({ timeout })}
        >
          <TimeoutFields {...fields} isCustomTimeout={isCustomTimeout} onCustomTimeout={onCustomTimeout} />
        </AutoModActionToggle>
      </div>
      {listError && (
        <p role="alert" className="mod-error">
          {listError}
        </p>
      )}
    </SettingsBlock>
  )
}

interface AutoModActionToggleProps {
  on: boolean
  label: string
  description: string
  onToggle: (on: boolean) => void
  /** Its settings, shown while it is on. */
  children: ReactNode
}

/**
 * Pairs a switch with its settings. The settings are unmounted while the switch is off, so they
 * must not keep input of their own: what was entered has to live in the draft. Each caller passes
 * just its own flag to `update` when toggled and does not clear the related fields.
 */
function AutoModActionToggle({ on, label, description, onToggle, children }: AutoModActionToggleProps) {
  return (
    <div className="mod-action">
      <SwitchRow label={label} description={description} checked={on} onChange={onToggle} />
      {on && <div className="mod-action-settings">{children}</div>}
    </div>
  )
}

function AlertChannelField({ draft, update, errorOf, communityId }: RuleFieldsProps & { communityId: Snowflake }) {
  const { t } = useSafetyI18n()
  // An empty result turns on the help text about missing channels; the select itself stays in
  // place.
  const channels = useChannelsOfTypes(communityId, WEBHOOK_CHANNEL_TYPES)
  return (
    <div id={autoModFieldId('alertChannelId')}>
      <SelectField
        label={t('editor.alert.channel')}
        help={channels.length === 0 && t('editor.alert.noChannels')}
        error={errorOf('alertChannelId')}
        value={draft.alertChannelId}
        onChange={(event) => update({ alertChannelId: event.target.value })}
      >
        <ChannelSelectOptions
          channels={channels}
          value={draft.alertChannelId}
          noneLabel={t('editor.alert.choose')}
          hiddenLabel={t('editor.deletedChannel')}
        />
      </SelectField>
    </div>
  )
}

function TimeoutFields({ draft, update, errorOf, isCustomTimeout, onCustomTimeout }: RuleFieldsProps & TimeoutMode) {
  const { t } = useSafetyI18n()
  const { timeoutSec } = draft
  // Custom applies in two cases: the user asked for it, or the stored duration matches no preset.
  // The second covers a rule opened with an unusual duration while the flag is still false.
  const isCustom = isCustomTimeout || !TIMEOUT_PRESETS.some((preset) => preset === timeoutSec)
  // Shown in one place at a time: at the select for a preset, at the minutes field for a custom
  // duration.
  const error = errorOf('timeoutSec')

  // Picking custom sets the flag and leaves `timeoutSec` alone, so the minutes field starts from
  // the previous duration. Without the flag that duration would still equal a preset and the
  // select would jump back to it. Picking a preset needs both steps: the flag is cleared,
  // otherwise `isCustom` would stay true, and the seconds are stored.
  function choose(value: string) {
    onCustomTimeout(value === CUSTOM)
    // A select hands over text, and the strict comparison with the presets needs a number: `'600'`
    // has to become 600.
    if (value !== CUSTOM) update({ timeoutSec: Number(value) })
  }

  return (
    <div id={autoModFieldId('timeoutSec')} className="mod-pair">
      <SelectField
        label={t('editor.timeout.duration')}
        value={isCustom ? CUSTOM : timeoutSec}
        error={!isCustom && error}
        onChange={(event) => choose(event.target.value)}
      >
        {TIMEOUT_PRESETS.map((preset) => (
          <option key={preset} value={preset}>
            {formatAutoModDuration(t, preset)}
          </option>
        ))}
        <option value={CUSTOM}>{t('editor.timeout.custom')}</option>
      </SelectField>
      {isCustom && (
        <NumberField
          label={t('editor.timeout.customMinutes')}
          help={t('editor.timeout.customHelp')}
          error={error}
          min={MIN_TIMEOUT_SECONDS / MINUTE_SEC}
          max={MAX_TIMEOUT_SECONDS / MINUTE_SEC}
          unit={MINUTE_SEC}
          value={timeoutSec}
          onValueChange={(seconds) => update({ timeoutSec: seconds })}
        />
      )}
    </div>
  )
}
