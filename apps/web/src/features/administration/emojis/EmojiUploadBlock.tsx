/*
 * Offers a drop zone for emoji files and lists the files on their way below it. The upload queue
 * hook owns the rows and their states; the components here only draw them and pass adding,
 * renaming, retrying, cancelling and removing back to it. The quota comes from the parent and
 * decides whether the zone accepts anything. A row moves between queued, uploading, creating and
 * error, and its controls follow from that status together with its rename and retry flags.
 */
import { EMOJI_NAME_LENGTH } from '@kelva/contract/emojiNames'
import type { CommunityEmoji, CommunityEmojis } from '@kelva/contract/integrations'
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { Button, DropZone, Icon, Input, isComposing, Meter } from '@kelva/ui'
import { EMOJI_TYPES } from '../../../core/server/upload'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsBlock } from '../../../shell/settingsKit'
import type { emojiQuota } from './emojiRules'
import { EMOJI_MAX_KB } from './useEmojiTexts'
import { type EmojiUploadItem, type EmojiUploadQueue, useEmojiUploadQueue } from './useEmojiUploadQueue'

interface EmojiUploadBlockProps {
  communityId: Snowflake
  /**
   * The stored emoji of both kinds, passed to the queue together with the caps.
   */
  emojis: readonly CommunityEmoji[]
  caps: CommunityEmojis['limits']
  quota: ReturnType<typeof emojiQuota>
  /**
   * Until the list has loaded, the parent passes an empty list and default limits, so the quota
   * would promise room that may not exist. The zone is therefore disabled and the line with the
   * free slots hidden until then.
   */
  isLoaded: boolean
}

/** Accepts files, and shows their progress. */
export function EmojiUploadBlock({ communityId, emojis, caps, quota, isLoaded }: EmojiUploadBlockProps) {
  const { t } = useCommunitySettingsI18n()
  const queue = useEmojiUploadQueue(communityId, emojis, caps)
  // True only if neither kind has room, since emojiQuota never lets left fall below 0. With 12 of
  // 9 still emoji and 3 free places for moving ones the sum is 0 + 3, so the zone stays open;
  // unclamped, −3 + 3 would close it.
  const isFull = quota.static.left + quota.animated.left === 0
  // Counts the queued, uploading and creating files but not the failed ones, which raise alerts of
  // their own. The status element that reads this out stays mounted at zero, so that a later text
  // is a change within an existing live region.
  const waiting = queue.rows.filter(({ status }) => status !== 'error').length
  return (
    <SettingsBlock id="emoji-upload" title={t('emojis.uploadTitle')} description={t('emojis.uploadDescription')}>
      <DropZone
        label={t('emojis.inputLabel')}
        buttonLabel={t('emojis.pick')}
        title={t(isFull ? 'emojis.quotaFull' : 'emojis.dropTitle')}
        hint={t('emojis.dropHint', { size: EMOJI_MAX_KB, px: LIMITS.emojiMaxDimension })}
        accept={EMOJI_TYPES.join()}
        multiple
        icon="emoji"
        disabled={!isLoaded || isFull}
        onFiles={queue.add}
      />
      {isLoaded && (
        <p className="qv-t-caption qv-c-3 adm-emoji-slots">
          {t('emojis.slots', { static: quota.static.left, animated: quota.animated.left })}
        </p>
      )}
      <div role="status" className="qv-sr">
        {waiting > 0 && t('emojis.upload.summary', { count: waiting })}
      </div>
      {queue.rows.length > 0 && (
        <ul className="adm-rows" aria-label={t('emojis.upload.listLabel')}>
          {queue.rows.map((row) => (
            <EmojiUploadRow key={row.key} row={row} queue={queue} />
          ))}
        </ul>
      )}
    </SettingsBlock>
  )
}

/**
 * Draws one file from its row and calls the queue by the row's key. The name can be edited only
 * while the row asks for a new one; otherwise it is shown as code. The last button removes a
 * failed row but cancels a running one, and it is disabled while the emoji is being created.
 */
function EmojiUploadRow({ row, queue }: { row: EmojiUploadItem; queue: EmojiUploadQueue }) {
  const { t } = useCommunitySettingsI18n()
  const { key, preview, name, status, error } = row
  const file = row.file.name
  const isFailed = status === 'error'
  return (
    <li className="adm-row adm-emoji-upload">
      <span className="adm-emoji-thumb" aria-hidden="true">
        {preview ? <img src={preview} alt="" /> : <Icon name={isFailed ? 'warning' : 'image'} size={18} />}
      </span>
      <div className="adm-row-text">
        {row.rename ? (
          <Input
            size="sm"
            aria-label={t('emojis.upload.nameFor', { file })}
            maxLength={EMOJI_NAME_LENGTH}
            spellCheck={false}
            autoComplete="off"
            autoCapitalize="none"
            value={name}
            onChange={(event) => queue.rename(key, event.target.value)}
            onKeyDown={(event) => {
              // Enter sends the row again under the typed name. While an input method is
              // composing, Enter only accepts its suggestion and must not start a retry.
              if (event.key === 'Enter' && !isComposing(event)) queue.retry(key)
            }}
          />
        ) : (
          <code>{`:${name}:`}</code>
        )}
        <span className="qv-t-caption qv-c-3">{file}</span>
        {error && (
          <span role="alert" className="qv-t-caption adm-emoji-error">
            {error}
          </span>
        )}
      </div>
      <UploadState row={row} />
      <div className="adm-emoji-buttons">
        {isFailed && row.retry && (
          <Button
            size="sm"
            variant="secondary"
            icon="refresh"
            aria-label={t('emojis.upload.retryLabel', { file })}
            onClick={() => queue.retry(key)}
          >
            {t('emojis.upload.retry')}
          </Button>
        )}
        {/* One button for both, so that it keeps the focus. */}
        <Button
          size="sm"
          variant="ghost"
          disabled={status === 'creating'}
          aria-label={t(`emojis.upload.${isFailed ? 'dismissLabel' : 'cancelLabel'}`, { file })}
          onClick={() => (isFailed ? queue.remove(key) : queue.cancel(key))}
        >
          {t(`emojis.upload.${isFailed ? 'dismiss' : 'cancel'}`)}
        </Button>
      </div>
    </li>
  )
}

/** The progress of a file. */
function UploadState({ row: { file, status, progress } }: { row: EmojiUploadItem }) {
  const { t } = useCommunitySettingsI18n()
  // A failed row already shows its error text and needs no meter.
  if (status === 'error') return null
  if (status === 'queued') return <span className="qv-t-caption qv-c-3">{t('emojis.upload.queued')}</span>
  // In this state the meter stands at 100 whatever the progress says, and a text replaces the
  // percentage. While uploading, a progress of 40 gives a value of 40 with the percentage as text.
  // The visible line is hidden from screen readers because the meter already says the same.
  const isCreating = status === 'creating'
  const percent = t('emojis.upload.percent', { progress })
  return (
    <div className="adm-emoji-progress">
      <Meter
        kind="progress"
        size="sm"
        hideLabel
        max={100}
        value={isCreating ? 100 : progress}
        label={t('emojis.upload.progress', { file: file.name })}
        valueText={isCreating ? t('emojis.upload.creating') : percent}
      />
      <span className="qv-t-caption qv-c-3" aria-hidden="true">
        {isCreating ? t('emojis.upload.creating') : `${t('emojis.upload.uploading')} · ${percent}`}
      </span>
    </div>
  )
}
