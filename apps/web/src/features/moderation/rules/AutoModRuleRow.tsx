/*
 * Draws one rule with summaries of its trigger, actions and exemptions, and with controls to
 * switch, edit or delete it. Switching sends a request from the row itself, whereas edit and
 * delete only notify the parent. The row keeps no copy of the on/off state: the switch shows
 * `rule.enabled` and changes when a new rule is passed in.
 */
import type { AutoModRule } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Badge, Icon, IconButton, Switch } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useAction } from '../../../shell/parts/useAction'
import { useSafetyI18n } from '../safety/texts'
import { switchAutoModRule } from './api'
import { TRIGGER_ICONS, triggerSummary } from './summaries'
import { useActionSummary } from './useActionSummary'

interface AutoModRuleRowProps {
  rule: AutoModRule
  onEdit: (ruleId: Snowflake) => void
  /**
   * Takes the whole rule, unlike `onEdit`, because the confirm dialog shows the name as well.
   */
  onDelete: (rule: AutoModRule) => void
}

export function AutoModRuleRow({ rule, onEdit, onDelete }: AutoModRuleRowProps) {
  const { t } = useSafetyI18n()
  const { id, name, trigger, metadata, actions, exemptRoles, exemptChannels, enabled } = rule
  const does = useActionSummary(actions)
  const toggle = useRuleSwitch(rule)
  // One kind of exemption is enough: no roles and two channels make 2, and the text is then given
  // both counts, including the 0.
  const isExempting = exemptRoles.length + exemptChannels.length > 0
  return (
    <li className="mod-rule" data-rule-id={id}>
      <span className="mod-rule-icon">
        <Icon name={TRIGGER_ICONS[trigger]} size={20} />
      </span>
      <div className="mod-rule-text">
        <div className="mod-rule-head">
          <span className="qv-t-label mod-rule-name" title={name}>
            {name}
          </span>
          <Badge tone="accent">{t(`triggers.${trigger}.label`)}</Badge>
          {!enabled && <Badge tone="outline">{t('automod.off')}</Badge>}
        </div>
        <span className="qv-t-caption qv-c-2">{triggerSummary(t, trigger, metadata)}</span>
        <span className="qv-t-caption qv-c-3">
          {does}
          {isExempting &&
            ` · ${t('automod.exemptions', { roles: exemptRoles.length, channels: exemptChannels.length })}`}
        </span>
      </div>
      <div className="mod-rule-controls">
        <Switch label={t('automod.enable', { name })} checked={enabled} onCheckedChange={toggle} />
        <IconButton
          icon="edit"
          size="sm"
          label={t('automod.edit', { name })}
          data-rule-edit={id}
          onClick={() => onEdit(id)}
        />
        <IconButton
          icon="delete"
          size="sm"
          danger
          label={t('automod.delete', { name })}
          onClick={() => onDelete(rule)}
        />
      </div>
    </li>
  )
}

/** Turns the rule on or off at once, one request at a time. */
function useRuleSwitch(rule: AutoModRule) {
  const { t } = useSafetyI18n()
  const errorText = useApiErrorText()
  const queryClient = useQueryClient()
  // Describes a failed switch: the title says what did not work, and `sub` gives the cause drawn
  // from the error.
  const { run } = useAction((error) => ({ title: t('automod.toggleFailed'), sub: errorText(error) }))
  // `enabled` is the wanted state reported by the switch, not the present one, so true leads to
  // the text for a rule that was turned on. That text is built at the click and keeps the name the
  // rule had then, even if it is renamed before the answer comes.
  return (enabled: boolean) =>
    run(() => switchAutoModRule(queryClient, rule, enabled), {
      done: t(enabled ? 'automod.enabledToast' : 'automod.disabledToast', { name: rule.name }),
    })
}
