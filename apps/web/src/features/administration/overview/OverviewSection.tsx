/*
 * Loads a community and edits its name, texts, pictures, channels and default notifications as one
 * draft. The loaded detail becomes the base draft, each control reports its edit through `update`,
 * and a single bar at the end saves or discards them together. `buildOverviewPatch` turns the
 * edits into the request. The two uploads run beside the form and hand their results to the same
 * `update`, which is why saving has to wait for them.
 */
import type { CommunityDetail } from '@kelva/contract/communities'
import { LIMITS } from '@kelva/contract/limits'
import { SYSTEM_CHANNEL_FLAGS } from '@kelva/contract/tables'
import { Input, SelectField, TextArea } from '@kelva/ui'
import { useMemo } from 'react'
import { useCommunityDetail } from '../../../core/communities/communities'
import { mergeBits } from '../../../shell/parts/edits'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { UnsavedBar } from '../../../shell/parts/UnsavedBar'
import { useImageUpload } from '../../../shell/parts/useImageUpload'
import { LoadedData, SettingsBlock, SwitchRow, useCommunityDraftForm } from '../../../shell/settingsKit'
import { ChannelSelectOptions } from '../ChannelSelectOptions'
import { useChannelsOfTypes, WEBHOOK_CHANNEL_TYPES } from '../channels'
import { DefaultNotificationsBlock } from '../DefaultNotificationsBlock'
import type { SectionProps } from '../sections'
import { useUploadTexts } from '../useUploadTexts'
import { CommunityImageField } from './CommunityImageField'
import { buildOverviewPatch, type OverviewDraft, toOverviewDraft } from './overviewDraft'
import './overview.css'

/**
 * The switches for system messages all live in one number, so this field gets a merge by bits
 * instead of being treated as one value. The object stands outside the component and thus stays
 * the same between renders.
 */
const MERGES = { systemChannelFlags: mergeBits }

/** A community's name, its look, and its behaviour for everybody. */
export function OverviewSection({ communityId }: SectionProps) {
  return (
    <LoadedData query={useCommunityDetail(communityId)} rows={6}>
      {(detail) => <OverviewForm detail={detail} />}
    </LoadedData>
  )
}

/**
 * Rendered with a loaded detail only, so nothing below has to deal with a missing community.
 */
function OverviewForm({ detail }: { detail: CommunityDetail }) {
  const { t } = useCommunitySettingsI18n()
  // `toOverviewDraft` builds a new object on each call. The memo keeps the base identical until
  // the detail itself changes, so a mere redraw does not look like new data to the form.
  const base = useMemo(() => toOverviewDraft(detail), [detail])
  const form = useCommunityDraftForm(detail.id, base, buildOverviewPatch, MERGES)
  // As long as the form has no value of its own, the fields show the base.
  const { value = base, update } = form

  const uploadTexts = useUploadTexts()
  // A picture enters the draft through these callbacks, not through the `onChange` of the image
  // fields, which report removals.
  const iconUpload = useImageUpload('icon', uploadTexts, (icon) => update({ icon }))
  const bannerUpload = useImageUpload('banner', uploadTexts, (banner) => update({ banner }))
  // Compared with null because 0 percent is a running upload too. `canSave` depends on this, so a
  // save cannot go out while a picture is still on its way.
  const isUploading = iconUpload.percent !== null || bannerUpload.percent !== null

  // Counted without outer spaces, because `buildOverviewPatch` trims the name before it is sent.
  // Two letters between four spaces count as 2, and a name of spaces alone counts as 0.
  const nameLength = value.name.trim().length
  // Ends up as false when the length fits, and as the message otherwise. The input's `maxLength`
  // limits typing only, so a name that is already too long still needs the second check.
  const nameError =
    (nameLength < LIMITS.communityNameMin && t('overview.nameTooShort')) ||
    (nameLength > LIMITS.communityNameMax && t('overview.nameTooLong'))
  // The icon field gets the name as it is being typed, so initials follow the edit, and falls back
  // to the stored name while the field is blank.
  return (
    <>
      <p className="qv-t-body qv-c-2 adm-lead">{t('overview.lead')}</p>
      <SettingsBlock>
        <div className="adm-images">
          <CommunityImageField
            kind="icon"
            community={{ id: detail.id, name: value.name.trim() || detail.name }}
            current={{ src: detail.iconUrl, art: detail.iconArt }}
            change={value.icon}
            onChange={(icon) => update({ icon })}
            upload={iconUpload}
          />
          <CommunityImageField
            kind="banner"
            community={detail}
            current={{ src: detail.bannerUrl, art: detail.bannerArt }}
            change={value.banner}
            onChange={(banner) => update({ banner })}
            upload={bannerUpload}
          />
        </div>
        <Input
          label={t('overview.name')}
          required
          maxLength={LIMITS.communityNameMax}
          autoComplete="off"
          value={value.name}
          onChange={(event) => update({ name: event.target.value })}
          error={nameError}
        />
        <TextArea
          label={t('overview.description')}
          help={t('overview.descriptionHelp')}
          rows={3}
          counter
          maxLength={LIMITS.communityDescription}
          value={value.description}
          onChange={(event) => update({ description: event.target.value })}
        />
      </SettingsBlock>
      <ChannelBlocks communityId={detail.id} value={value} update={update} />
      <DefaultNotificationsBlock
        id="overview-notifications"
        value={value.defaultNotifications}
        onChange={(defaultNotifications) => update({ defaultNotifications })}
      />
      <UnsavedBar
        visible={form.dirty}
        onReset={form.discard}
        onSave={form.submit}
        saving={form.saving}
        canSave={!nameError && !isUploading}
        isOvertaken={form.isOvertaken}
        error={form.error}
      />
    </>
  )
}

interface ChannelBlocksProps {
  communityId: string
  value: OverviewDraft
  /**
   * Takes just the fields that changed. The controls below pass one field at a time and leave the
   * rest of the draft alone.
   */
  update: (edits: Partial<OverviewDraft>) => void
}

/** The channels that the community gives a task. */
function ChannelBlocks({ communityId, value, update }: ChannelBlocksProps) {
  const { t } = useCommunitySettingsI18n()
  // Both selects below offer this same list. Each also passes its current value to
  // `ChannelSelectOptions` along with `hiddenLabel`.
  const channels = useChannelsOfTypes(communityId, WEBHOOK_CHANNEL_TYPES)
  const hiddenLabel = t('overview.hiddenChannel')
  // The bits suppress messages, so the switch is on while its bit is clear. The XOR flips that one
  // bit and keeps the others: with flags 3 and `suppressed` 1 the switch is off, and a click gives
  // 2, which turns it on. Without a system channel the switch is disabled, but its bit stays in
  // the draft.
  const messageSwitch = (label: string, description: string, suppressed: number) => (
    <SwitchRow
      label={label}
      description={description}
      disabled={!value.systemChannelId}
      checked={(value.systemChannelFlags & suppressed) === 0}
      onChange={() => update({ systemChannelFlags: value.systemChannelFlags ^ suppressed })}
    />
  )
  // An option's value is a string, so null is shown as an empty one and turned back into null when
  // it is chosen.
  return (
    <>
      <SettingsBlock id="overview-rules" title={t('overview.rulesTitle')} description={t('overview.rulesHelp')}>
        <SelectField
          label={t('overview.rulesChannel')}
          value={value.rulesChannelId ?? ''}
          onChange={(event) => update({ rulesChannelId: event.target.value || null })}
        >
          <ChannelSelectOptions
            channels={channels}
            value={value.rulesChannelId}
            noneLabel={t('overview.noChannel')}
            hiddenLabel={hiddenLabel}
          />
        </SelectField>
      </SettingsBlock>
      <SettingsBlock id="overview-system" title={t('overview.systemTitle')} description={t('overview.systemHelp')}>
        <SelectField
          label={t('overview.systemChannel')}
          value={value.systemChannelId ?? ''}
          onChange={(event) => update({ systemChannelId: event.target.value || null })}
        >
          <ChannelSelectOptions
            channels={channels}
            value={value.systemChannelId}
            noneLabel={t('overview.noSystemChannel')}
            hiddenLabel={hiddenLabel}
          />
        </SelectField>
        {messageSwitch(
          t('overview.joinMessages'),
          t('overview.joinMessagesHelp'),
          SYSTEM_CHANNEL_FLAGS.SUPPRESS_JOIN_MESSAGES,
        )}
        {messageSwitch(
          t('overview.eventMessages'),
          t('overview.eventMessagesHelp'),
          SYSTEM_CHANNEL_FLAGS.SUPPRESS_EVENT_MESSAGES,
        )}
      </SettingsBlock>
    </>
  )
}
