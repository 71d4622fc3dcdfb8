/*
 * Edits a channel's name and behaviour as a draft that is saved in one request. The stored channel
 * is turned into a draft, the fields write partial edits into it, and channelPatch derives from
 * both what has to be sent. That patch also decides whether there is something to save, which
 * shows the unsaved bar and raises the dirty flag. Which groups of fields appear depends on the
 * type of the channel.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Channel } from '@kelva/contract/records'
import { isMessageChannel } from '@kelva/contract/tables'
import { Input, SelectField, Slider, TextArea, useToast } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { useMemo } from 'react'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { CommunityUnsavedBar } from '../../../shell/CommunityUnsavedBar'
import { useDraft } from '../../../shell/parts/draft'
import { useDirtyFlag } from '../../../shell/parts/unsaved'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useShaking } from '../../../shell/parts/useUnsavedGuard'
import { SettingsBlock, SwitchRow } from '../../../shell/settingsKit'
import { patchChannel } from './api'
import {
  type ChannelSettingsDraft,
  channelDraft,
  channelPatch,
  isVoiceChannel,
  slowModeChoices,
  typedName,
} from './channelDraft'
import type { ChannelSectionProps } from './sections'
import './channelSettings.css'

const NAME_LENGTH = 100
const EMOJI_LENGTH = 64
/**
 * The slider works in kilobits per second, while the draft holds bits per second. VoiceFields
 * converts between them.
 */
const MIN_KBPS = 8
const MAX_KBPS = 96
const MAX_USER_LIMIT = 99

/** A channel's name and behaviour. */
export function ChannelOverviewTab({ channel }: ChannelSectionProps) {
  const { t } = useI18nNamespace('community')
  const { toast } = useToast()
  // Memoized on the channel, so the draft hook gets the same object across renders until the store
  // delivers a changed channel.
  const stored = useMemo(() => channelDraft(channel), [channel])
  const draft = useDraft(stored, channel.id)
  // Falls back to the stored values whenever the draft has no value of its own, so the fields
  // below always have something to show.
  const { value = stored, update, reset } = draft
  const { isSending, error, setError, submit } = useSubmission(useApiErrorText())
  // Computed anew on each render. A patch without keys means that the draft has no changes to
  // send.
  const body = channelPatch(channel, value)
  // A change that is undone while it is being saved has to be saved again.
  const isDirty = Object.keys(body).length > 0 || isSending
  useDirtyFlag(isDirty)
  const shaking = useShaking()
  // typedName returns the name as it would be saved, so an input can be invalid although
  // characters are visible in it. This blocks saving but leaves the bar in place.
  const isNameInvalid = typedName(channel, value) === ''

  const save = () =>
    submit(async () => {
      // The request sits inside draft.save, so the draft knows about the save in progress. The
      // body is the one from the render in which save was called, so edits made afterwards are not
      // part of this request.
      await draft.save(() => patchChannel(channel.id, body))
      toast({ id: 'cs-saved', tone: 'success', title: t('channelSettings.saved') })
    })
  const fields = { channel, value, update }
  return (
    <>
      <SettingsBlock>
        <NameField {...fields} isInvalid={isNameInvalid} />
        {isMessageChannel(channel.type) && <MessageFields {...fields} />}
        {channel.type === 'FORUM' && <ForumFields {...fields} />}
        {isVoiceChannel(channel) && <VoiceFields {...fields} />}
        {channel.type !== 'CATEGORY' && (
          <SwitchRow
            label={t('channelSettings.nsfw')}
            description={t('channelSettings.nsfwHelp')}
            checked={value.nsfw}
            onChange={(nsfw) => update({ nsfw })}
          />
        )}
      </SettingsBlock>
      {isDirty && (
        <CommunityUnsavedBar
          shaking={shaking}
          saving={isSending}
          isOvertaken={draft.isOvertaken}
          error={error}
          onReset={() => {
            // The error belongs to the edits that are being discarded, so both are cleared
            // together.
            reset()
            setError(null)
          }}
          onSave={() => void (isNameInvalid || save())}
        />
      )}
    </>
  )
}

interface FieldsProps {
  channel: Channel
  value: ChannelSettingsDraft
  update: (edits: Partial<ChannelSettingsDraft>) => void
}

function NameField({ channel, value, update, isInvalid }: FieldsProps & { isInvalid: boolean }) {
  const { t } = useI18nNamespace('community')
  const name = typedName(channel, value)
  // The preview appears only if the name to be saved is not empty and differs from what was typed.
  // The input itself keeps the typed text, so the cursor and the spelling are not disturbed while
  // typing.
  const isPreviewed = isMessageChannel(channel.type) && name && name !== value.name
  return (
    <Input
      label={t(channel.type === 'CATEGORY' ? 'channelSettings.categoryName' : 'channelSettings.name')}
      maxLength={NAME_LENGTH}
      autoComplete="off"
      value={value.name}
      onChange={(event) => update({ name: event.target.value })}
      help={isPreviewed ? t('createChannel.slugPreview', { name }) : undefined}
      error={isInvalid ? t('createChannel.nameInvalid') : undefined}
    />
  )
}

/**
 * Uses the largest unit that divides the value evenly: 7200 gives 2 hours, 5400 gives 90 minutes
 * and 90 stays 90 seconds. Zero has to be tested first, because it is divisible by 3600 too and
 * would otherwise read as 0 hours.
 */
function slowModeLabel(t: TFunction, seconds: number): string {
  if (seconds === 0) return t('channelSettings.slowOff')
  if (seconds % 3600 === 0) return t('channelSettings.hours', { count: seconds / 3600 })
  if (seconds % 60 === 0) return t('channelSettings.minutes', { count: seconds / 60 })
  return t('channelSettings.seconds', { count: seconds })
}

/**
 * The slow mode choices are built from the channel's stored value, not from the draft, so the
 * options do not change while the user picks another one. The select reports its value as a
 * string, hence the conversion to a number before it enters the draft.
 */
function MessageFields({ channel, value, update }: FieldsProps) {
  const { t } = useI18nNamespace('community')
  return (
    <>
      <TextArea
        label={t('channelSettings.topic')}
        placeholder={t('channelSettings.topicPlaceholder')}
        rows={3}
        counter
        maxLength={LIMITS.channelTopicLength}
        value={value.topic}
        onChange={(event) => update({ topic: event.target.value })}
      />
      <SelectField
        label={t('channelSettings.slowMode')}
        help={t('channelSettings.slowModeHelp')}
        value={value.rateLimitPerUser}
        onChange={(event) => update({ rateLimitPerUser: Number(event.target.value) })}
      >
        {slowModeChoices(channel.rateLimitPerUser ?? 0).map((seconds) => (
          <option key={seconds} value={seconds}>
            {slowModeLabel(t, seconds)}
          </option>
        ))}
      </SelectField>
    </>
  )
}

function ForumFields({ channel, value, update }: FieldsProps) {
  const { t } = useI18nNamespace('community')
  // Changes only the description of the switch. Without tags it can still be turned on or off.
  const hasTags = Boolean(channel.availableTags?.length)
  return (
    <>
      <Input
        label={t('channelSettings.defaultReaction')}
        help={t('channelSettings.defaultReactionHelp')}
        maxLength={EMOJI_LENGTH}
        autoComplete="off"
        value={value.defaultReactionEmoji}
        onChange={(event) => update({ defaultReactionEmoji: event.target.value })}
      />
      <SwitchRow
        label={t('channelSettings.requireTag')}
        description={t(hasTags ? 'channelSettings.requireTagHelp' : 'channelSettings.requireTagNoTags')}
        checked={value.forumRequireTag}
        onChange={(forumRequireTag) => update({ forumRequireTag })}
      />
    </>
  )
}

function VoiceFields({ value: { bitrate, userLimit }, update }: FieldsProps) {
  const { t } = useI18nNamespace('community')
  // Rounded for display, so 64000 becomes 64. A stored 128000 puts the slider at its end of 96
  // while the label and the slider's text still say 128. The draft keeps the original bitrate
  // until the slider is moved, and then gets a multiple of 1000.
  const kbps = Math.round(bitrate / 1000)
  // Zero stands for no limit, so it is worded and not shown as a number.
  const limitText = (count: number) => (count > 0 ? String(count) : t('channelSettings.userLimitNone'))
  return (
    <>
      <div className="chs-range">
        <span className="qv-field-label">{t('channelSettings.bitrate', { kbps })}</span>
        <Slider
          label={t('channelSettings.bitrateLabel')}
          min={MIN_KBPS}
          max={MAX_KBPS}
          width="100%"
          value={Math.min(kbps, MAX_KBPS)}
          format={() => `${kbps} kbps`}
          onValueChange={(value) => update({ bitrate: value * 1000 })}
        />
        <p className="qv-t-caption qv-c-3">{t('channelSettings.bitrateHelp')}</p>
      </div>
      <div className="chs-range">
        <span className="qv-field-label">
          {userLimit > 0 ? t('channelSettings.userLimit', { count: userLimit }) : t('channelSettings.userLimitNone')}
        </span>
        <Slider
          label={t('channelSettings.userLimitLabel')}
          max={MAX_USER_LIMIT}
          width="100%"
          value={userLimit}
          format={limitText}
          onValueChange={(value) => update({ userLimit: value })}
        />
      </div>
    </>
  )
}
