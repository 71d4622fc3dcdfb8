import type { RaidAlert } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { blockIfDirty } from '../../../shell/parts/unsaved'
import { LoadedData, SettingsSkeleton } from '../../../shell/settingsKit'
import { AutoModFeed, AutoModRuleEditor, AutoModRuleList, useAutoModRules, useSafetyGatewayEvents } from '../rules'
import { useSafetySettings } from './api'
import { InvitePauseBlock } from './InvitePauseBlock'
import { RaidAlertBanner } from './RaidAlertBanner'
import { SafetySettingsForm } from './SafetySettingsForm'
import { useSafetyI18n } from './texts'
import '../moderation.css'
import './safety.css'

const NEW_RULE = 'create'

interface SafetySectionProps {
  communityId: Snowflake
}

/** The safety settings of a community, or the editor of one rule instead. */
export function SafetySection({ communityId }: SafetySectionProps) {
  /** The rule in the editor. */
  const [editing, setEditing] = useState<Snowflake | typeof NEW_RULE | null>(null)
  /** The rule whose button gets the focus when the list is shown again. */
  const [returningTo, setReturningTo] = useState<string | null>(null)
  const [raid, setRaid] = useState<RaidAlert | null>(null)
  useSafetyGatewayEvents(communityId, setRaid)

  const open = (rule: Snowflake | typeof NEW_RULE) => {
    if (!blockIfDirty()) setEditing(rule)
  }
  const close = (ruleId?: Snowflake | null) => {
    setReturningTo(ruleId ?? NEW_RULE)
    setEditing(null)
  }
  if (editing) return <RuleEditor key={editing} communityId={communityId} editing={editing} onClose={close} />
  return (
    <SafetyOverview
      communityId={communityId}
      raid={raid}
      onDismissRaid={() => setRaid(null)}
      onOpen={open}
      returningTo={returningTo}
    />
  )
}

interface RuleEditorProps extends SafetySectionProps {
  editing: Snowflake | typeof NEW_RULE
  onClose: (ruleId?: Snowflake | null) => void
}

function RuleEditor({ communityId, editing, onClose }: RuleEditorProps) {
  const { t } = useSafetyI18n()
  const { data: rules, isPending } = useAutoModRules(communityId)
  const rule = rules?.find(({ id }) => id === editing) ?? null
  if (rule || editing === NEW_RULE) return <AutoModRuleEditor communityId={communityId} rule={rule} onClose={onClose} />
  if (isPending) return <SettingsSkeleton rows={6} />
  return (
    <Banner
      tone="warning"
      icon="warning"
      action={
        <Button size="sm" variant="secondary" onClick={() => onClose()}>
          {t('editor.back')}
        </Button>
      }
    >
      {t('editor.gone')}
    </Banner>
  )
}

interface SafetyOverviewProps extends SafetySectionProps {
  raid: RaidAlert | null
  onDismissRaid: () => void
  onOpen: (rule: Snowflake | typeof NEW_RULE) => void
  returningTo: string | null
}

function SafetyOverview({ communityId, raid, onDismissRaid, onOpen, returningTo }: SafetyOverviewProps) {
  const { t } = useSafetyI18n()
  const query = useSafetySettings(communityId)
  const isShown = query.data !== undefined
  useEffect(() => {
    if (!isShown || !returningTo) return
    const button = (selector: string) => document.querySelector<HTMLElement>(selector)
    const editButton = returningTo !== NEW_RULE && button(`[data-rule-edit="${returningTo}"]`)
    ;(editButton || button('[data-automod-create]'))?.focus()
  }, [isShown, returningTo])
  return (
    <>
      <p className="qv-t-body qv-c-2 mod-lead">{t('lead')}</p>
      {raid && <RaidAlertBanner alert={raid} onDismiss={onDismissRaid} />}
      <LoadedData query={query} rows={8}>
        {(settings) => (
          <SafetySettingsForm settings={settings}>
            <InvitePauseBlock communityId={communityId} pausedUntil={settings.invitesPausedUntil} />
            <AutoModRuleList communityId={communityId} onCreate={() => onOpen(NEW_RULE)} onEdit={onOpen} />
            <AutoModFeed communityId={communityId} />
          </SafetySettingsForm>
        )}
      </LoadedData>
    </>
  )
}
