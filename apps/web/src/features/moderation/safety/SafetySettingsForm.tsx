import type { SafetySettings } from '@kelva/contract/moderation'
import { safetySettingsPatchSchema } from '@kelva/contract/moderationRequests'
import { Badge, RadioGroup, Switch, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type ReactNode, useId, useMemo } from 'react'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useDraft } from '../../../shell/parts/draft'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { UnsavedBar } from '../../../shell/parts/UnsavedBar'
import { useDirtyFlag } from '../../../shell/parts/unsaved'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { SettingRow, SettingsBlock } from '../../../shell/settingsKit'
import { safetyDraftBase, saveSafetySettings } from './api'
import { RAID_THRESHOLD_ID, RaidBlock } from './RaidBlock'
import { useSafetyI18n } from './texts'

const VERIFICATION_LEVELS = ['0', '1', '2', '3', '4'] as const
const MEDIA_FILTERS = ['0', '1', '2'] as const

interface SafetySettingsFormProps {
  settings: SafetySettings
  /** Shown below the settings that are saved together. */
  children: ReactNode
}

/** The requirements for new members, and the alert for raids: edited together, saved with the bar. */
export function SafetySettingsForm({ settings, children }: SafetySettingsFormProps) {
  const { communityId } = settings
  const { t } = useSafetyI18n()
  const { t: tSettings } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const dmSpamId = useId()
  const base = useMemo(() => safetyDraftBase(settings), [settings])
  const { value = base, dirty, isOvertaken, update, reset, save: saveDraft } = useDraft(base, communityId)
  const { isSending, error, setError, submit } = useSubmission(useApiErrorText())
  useDirtyFlag(dirty)
  const isThresholdValid = safetySettingsPatchSchema.safeParse({ raidJoinThreshold: value.raidJoinThreshold }).success

  function save() {
    if (!isThresholdValid) {
      setError(t('raid.thresholdError'))
      document.getElementById(RAID_THRESHOLD_ID)?.focus()
      return
    }
    void submit(async () => {
      await saveDraft((changes) => saveSafetySettings(queryClient, communityId, changes))
      toast({ id: 'cs-saved', tone: 'success', title: tSettings('unsaved.saved') })
    })
  }

  function discard() {
    reset()
    setError(null)
  }

  return (
    <>
      <SettingsBlock
        id="cs-sec-verification"
        title={tSettings('security.verificationTitle')}
        description={tSettings('security.verificationHelp')}
      >
        <RadioGroup
          label={tSettings('security.verificationTitle')}
          value={String(value.verificationLevel)}
          onValueChange={(level) => update({ verificationLevel: Number(level) })}
          options={VERIFICATION_LEVELS.map((level) => ({
            value: level,
            label: tSettings(`security.levels.${level}.label`),
            description: tSettings(`security.levels.${level}.description`),
          }))}
        />
      </SettingsBlock>
      <SettingsBlock
        id="cs-sec-media"
        title={tSettings('security.mediaTitle')}
        description={tSettings('security.mediaHelp')}
      >
        <RadioGroup
          label={tSettings('security.mediaTitle')}
          value={String(value.explicitContentFilter)}
          onValueChange={(filter) => update({ explicitContentFilter: Number(filter) })}
          options={MEDIA_FILTERS.map((filter) => ({
            value: filter,
            label: tSettings(`security.filters.${filter}.label`),
            description: tSettings(`security.filters.${filter}.description`),
          }))}
        />
      </SettingsBlock>
      <SettingsBlock id="cs-sec-dm" title={tSettings('security.dmSpam.title')}>
        <SettingRow
          label={
            <>
              {t('dmSpam.label')} <Badge tone="outline">{t('dmSpam.pending')}</Badge>
            </>
          }
          description={t('dmSpam.description')}
          controlId={dmSpamId}
          control={
            <Switch
              id={dmSpamId}
              label={t('dmSpam.label')}
              checked={value.dmSpamFilter}
              onCheckedChange={(dmSpamFilter) => update({ dmSpamFilter })}
            />
          }
        />
      </SettingsBlock>
      <RaidBlock stored={settings} value={value} isThresholdValid={isThresholdValid} update={update} />
      {children}
      <UnsavedBar
        visible={dirty}
        onReset={discard}
        onSave={save}
        saving={isSending}
        canSave={isThresholdValid}
        isOvertaken={isOvertaken}
        error={error}
      />
    </>
  )
}
