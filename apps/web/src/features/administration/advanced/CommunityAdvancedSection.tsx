/*
 * Shows the further settings of a community once its detail has loaded: a form whose edits are
 * collected in a draft, and the transfer of ownership, which stands apart from it. The blocks of
 * the form read from one draft value and hand their changes to one update function; the unsaved
 * bar then submits or discards them together. Stored values that are no longer on offer are still
 * displayed, and advancedPatchBody keeps them out of the request.
 */
import type { CommunityDetail } from '@kelva/contract/communities'
import { AFK_TIMEOUT_OPTIONS } from '@kelva/contract/tables'
import { Button, SelectField } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useCommunityDetail } from '../../../core/communities/communities'
import { useIsCommunityOwner } from '../../../core/realtime/permissions'
import { SUPPORTED_LANGUAGES } from '../../../core/texts/language'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { UnsavedBar } from '../../../shell/parts/UnsavedBar'
import { LoadedData, SettingsBlock, SettingsSectionLink, useCommunityDraftForm } from '../../../shell/settingsKit'
import { ChannelSelectOptions } from '../ChannelSelectOptions'
import { AFK_CHANNEL_TYPES, useChannelsOfTypes } from '../channels'
import { DefaultNotificationsBlock } from '../DefaultNotificationsBlock'
import type { SectionProps } from '../sections'
import { type AdvancedDraft, advancedPatchBody, isOffered, toAdvancedDraft } from './advancedDraft'
import { TransferOwnershipDialog } from './TransferOwnershipDialog'
import './advanced.css'

/** Settings that are rarely changed, and the owner of the community. */
export function CommunityAdvancedSection({ communityId }: SectionProps) {
  // The transfer has a dialog and a request of its own, so the unsaved bar of the form neither
  // sends nor discards it.
  return (
    <LoadedData query={useCommunityDetail(communityId)} rows={6}>
      {(detail) => (
        <>
          <TransferBlock communityId={communityId} />
          <AdvancedForm detail={detail} />
        </>
      )}
    </LoadedData>
  )
}

function TransferBlock({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const isOwner = useIsCommunityOwner(communityId)
  const [isOpen, setIsOpen] = useState(false)
  // The dialog is rendered outside the check for the owner. A transfer that succeeds makes isOwner
  // false while the dialog is still open, and inside the check it would be unmounted before it
  // could tell of the result.
  return (
    <>
      {isOwner && (
        <SettingsBlock
          id="advanced-transfer"
          title={t('advanced.transferTitle')}
          description={t('advanced.transferHelp')}
          actions={
            <Button variant="secondary" icon="owner" onClick={() => setIsOpen(true)}>
              {t('advanced.transfer')}
            </Button>
          }
        />
      )}
      {isOpen && <TransferOwnershipDialog communityId={communityId} onClose={() => setIsOpen(false)} />}
    </>
  )
}

function AdvancedForm({ detail }: { detail: CommunityDetail }) {
  const { t } = useCommunitySettingsI18n()
  // Without the memo, each rendering would give the form a new base object although the detail is
  // the same.
  const base = useMemo(() => toAdvancedDraft(detail), [detail])
  // The form holds the edits, and advancedPatchBody makes the request's body from them. It drops a
  // timeout or a language that is not on offer, so showing such a value never leads to sending it.
  const form = useCommunityDraftForm(detail.id, base, advancedPatchBody)
  // Where the form has no value of its own, the fields show the base, that is, the settings as
  // loaded.
  const { value = base, update } = form
  // A stored language that is missing from SUPPORTED_LANGUAGES gets an option of its own below.
  // Without it, no option would match the select's value, and another language would seem to be
  // set.
  const { defaultNotifications, preferredLocale } = value
  return (
    <>
      <SettingsBlock id="advanced-system" title={t('advanced.systemTitle')} description={t('advanced.systemHelp')}>
        <SettingsSectionLink
          communityId={detail.id}
          section="overview"
          className="qv-btn qv-btn--secondary qv-btn--sm adm-block-link"
        >
          {t('advanced.systemLink')}
        </SettingsSectionLink>
      </SettingsBlock>
      <AfkBlock communityId={detail.id} value={value} update={update} />
      <DefaultNotificationsBlock
        id="advanced-notifications"
        value={defaultNotifications}
        onChange={(choice) => update({ defaultNotifications: choice })}
      />
      <SettingsBlock id="advanced-locale" title={t('advanced.localeTitle')} description={t('advanced.localeHelp')}>
        <SelectField
          label={t('advanced.locale')}
          value={preferredLocale}
          onChange={(event) => update({ preferredLocale: event.target.value })}
        >
          {!isOffered(SUPPORTED_LANGUAGES, preferredLocale) && (
            <option value={preferredLocale}>{preferredLocale}</option>
          )}
          {SUPPORTED_LANGUAGES.map((language) => (
            <option key={language} value={language}>
              {t(`advanced.locales.${language}`)}
            </option>
          ))}
        </SelectField>
      </SettingsBlock>
      <UnsavedBar
        visible={form.dirty}
        onReset={form.discard}
        onSave={form.submit}
        saving={form.saving}
        isOvertaken={form.isOvertaken}
        error={form.error}
      />
    </>
  )
}

interface AfkBlockProps extends SectionProps {
  value: AdvancedDraft
  /**
   * Takes just the fields that a control changes, so the blocks need not know the rest of the
   * draft.
   */
  update: (edits: Partial<AdvancedDraft>) => void
}

/** The room for members who are silent in a voice room, and the time after which they are moved there. */
function AfkBlock({ communityId, value: { afkChannelId, afkTimeout }, update }: AfkBlockProps) {
  const { t } = useCommunitySettingsI18n()
  // The draft stores null for no channel, which a select cannot hold, so the value is translated
  // on the way in and back again on a choice. Without a channel the timeout is disabled but keeps
  // its value in the draft.
  const channels = useChannelsOfTypes(communityId, AFK_CHANNEL_TYPES)
  // A stored length that is not on offer is put in front, so that the select has an option for it.
  // Lengths are in seconds and shown in minutes: 300 gives a count of 300 / 60 = 5. The select
  // works with text, hence the conversion by String and Number.
  const lengths = isOffered(AFK_TIMEOUT_OPTIONS, afkTimeout)
    ? AFK_TIMEOUT_OPTIONS
    : [afkTimeout, ...AFK_TIMEOUT_OPTIONS]
  return (
    <SettingsBlock id="advanced-afk" title={t('advanced.afkTitle')} description={t('advanced.afkHelp')}>
      <div className="adm-afk">
        <SelectField
          label={t('advanced.afkChannel')}
          value={afkChannelId ?? ''}
          onChange={(event) => update({ afkChannelId: event.target.value || null })}
        >
          <ChannelSelectOptions
            channels={channels}
            value={afkChannelId}
            noneLabel={t('advanced.noAfkChannel')}
            hiddenLabel={t('overview.hiddenChannel')}
          />
        </SelectField>
        <SelectField
          label={t('advanced.afkTimeout')}
          disabled={!afkChannelId}
          value={String(afkTimeout)}
          onChange={(event) => update({ afkTimeout: Number(event.target.value) })}
        >
          {lengths.map((seconds) => (
            <option key={seconds} value={seconds}>
              {t('advanced.minutes', { count: seconds / 60 })}
            </option>
          ))}
        </SelectField>
      </div>
    </SettingsBlock>
  )
}
