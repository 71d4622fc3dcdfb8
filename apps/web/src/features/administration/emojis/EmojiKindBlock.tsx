/*
 * Renders one block for each kind of emoji: a meter for the quota and, below it, a table whose
 * rows can be renamed in place or handed up for deletion. The block picks the texts and passes the
 * rest to the table, which filters the full list down to its own kind. Each row holds its own
 * renaming state and swaps its detail cells for the name field while that is on. Deleting is left
 * to the parent, which receives the pressed button along with the emoji.
 */
import type { CommunityEmoji } from '@kelva/contract/integrations'
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, Badge, IconButton, Meter, NearRows, Tooltip } from '@kelva/ui'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { toBasicPersonView } from '../../../core/realtime/views'
import { RelativeTime } from '../../../shell/parts/dates'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsBlock } from '../../../shell/settingsKit'
import { EmojiNameField } from './EmojiNameField'
import { type EmojiKind, kindOf } from './emojiRules'

/** Fills the highest window. */
const OPENING_ROWS = 30

/**
 * Keys below "emojis." in the settings texts. The const assertion keeps them as literals, so that
 * the keys put together from them stay exact types and not plain strings.
 */
const TEXTS = {
  static: { title: 'staticTitle', description: 'staticDescription', quota: 'quotaStatic', empty: 'emptyStatic' },
  animated: {
    title: 'animatedTitle',
    description: 'animatedDescription',
    quota: 'quotaAnimated',
    empty: 'emptyAnimated',
  },
} as const

interface EmojiListProps {
  communityId: Snowflake
  /** All of the community's, since no two may share a name. */
  emojis: readonly CommunityEmoji[]
  /**
   * The button comes along because the parent looks up its neighbour in the table before the row
   * disappears.
   */
  onDelete: (emoji: CommunityEmoji, button: HTMLElement) => void
}

interface EmojiKindBlockProps extends EmojiListProps {
  kind: EmojiKind
  /**
   * Counted by the parent from the same list and with the same kindOf as the table's filter, so a
   * used of 0 means that the table would have no rows. If the two ever counted differently, the
   * empty text could hide existing emoji.
   */
  quota: { used: number; max: number }
}

/** The still or the moving emoji, and how many more there may be. */
export function EmojiKindBlock({ kind, quota, ...list }: EmojiKindBlockProps) {
  const { t } = useCommunitySettingsI18n()
  const texts = TEXTS[kind]
  const title = t(`emojis.${texts.title}`)
  const { used, max } = quota
  return (
    <SettingsBlock id={`emoji-${kind}`} title={title} description={t(`emojis.${texts.description}`)}>
      <Meter value={used} max={max} label={t(`emojis.${texts.quota}`)} valueText={t('emojis.quota', { used, max })} />
      {used === 0 ? (
        <p className="qv-t-sm qv-c-3 adm-emoji-none">{t(`emojis.${texts.empty}`)}</p>
      ) : (
        <EmojiTable {...list} kind={kind} caption={t('emojis.caption', { kind: title })} />
      )}
    </SettingsBlock>
  )
}

/**
 * Takes the list of both kinds and narrows it only for display. The rows still get the full list,
 * because a still emoji may not take the name of a moving one.
 */
function EmojiTable({ kind, caption, ...list }: EmojiListProps & { kind: EmojiKind; caption: string }) {
  const { t } = useCommunitySettingsI18n()
  const emojis = list.emojis.filter((emoji) => kindOf(emoji) === kind)
  // The row count includes the header, which is row 1, so the first emoji is row 2. With 40 emoji
  // the table announces 41 rows and the last one has index 39 + 2 = 41, even while only some of
  // them are in the document.
  return (
    <table className="adm-table adm-emojis" aria-rowcount={emojis.length + 1}>
      <caption className="qv-sr">{caption}</caption>
      <thead>
        <tr aria-rowindex={1}>
          <th scope="col">{t('emojis.cols.image')}</th>
          <th scope="col">{t('emojis.cols.name')}</th>
          <th scope="col">{t('emojis.cols.uploader')}</th>
          <th scope="col">
            <Tooltip content={t('emojis.usageHelp')}>
              {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches its explanation. */}
              <span tabIndex={0}>{t('emojis.cols.usage')}</span>
            </Tooltip>
          </th>
          <th scope="col">{t('emojis.cols.created')}</th>
          <th scope="col">
            <span className="qv-sr">{t('emojis.cols.actions')}</span>
          </th>
        </tr>
      </thead>
      <tbody>
        <NearRows
          items={emojis}
          itemKey={({ id }) => id}
          opening={OPENING_ROWS}
          gap="tr"
          renderItem={(emoji, index) => <EmojiRow key={emoji.id} {...list} emoji={emoji} rowIndex={index + 2} />}
        />
      </tbody>
    </table>
  )
}

interface EmojiRowProps extends EmojiListProps {
  emoji: CommunityEmoji
  /** The number among all rows of the table, since not every row is rendered. */
  rowIndex: number
}

/**
 * The row always fills six columns: the picture, four of details and the buttons. The name field
 * spans the four that EmojiDetails otherwise fills, so a new column there needs a wider span here
 * as well as another heading.
 */
function EmojiRow({ communityId, emojis, emoji, rowIndex, onDelete }: EmojiRowProps) {
  const { t } = useCommunitySettingsI18n()
  const [isRenaming, setIsRenaming] = useState(false)
  // Target for the focus after a renaming, since the field that had it is removed.
  const renameButton = useRef<HTMLButtonElement>(null)
  const { name, url } = emoji

  // Passed to the name field as onEnd. The argument is false when the user has already gone
  // elsewhere, and then the focus must not be pulled back.
  function endRenaming(returnsFocus: boolean) {
    // The rename button is disabled during a renaming, and a disabled button can't take the focus.
    // Rendering synchronously enables it before the next line; with an ordinary state update the
    // call to focus would come too early and do nothing.
    flushSync(() => setIsRenaming(false))
    if (returnsFocus) renameButton.current?.focus()
  }

  return (
    <tr className={isRenaming ? 'is-renaming' : undefined} aria-rowindex={rowIndex}>
      <td>
        <img className="adm-emoji-image" src={url} alt={`:${name}:`} width={32} height={32} loading="lazy" />
      </td>
      {isRenaming ? (
        // A long name needs the room of the details.
        <td colSpan={4}>
          <EmojiNameField communityId={communityId} emojis={emojis} emoji={emoji} onEnd={endRenaming} />
        </td>
      ) : (
        <EmojiDetails emoji={emoji} />
      )}
      <td>
        <span className="adm-emoji-buttons">
          <IconButton
            ref={renameButton}
            icon="edit"
            label={t('emojis.renameLabel', { name })}
            disabled={isRenaming}
            onClick={() => setIsRenaming(true)}
          />
          <IconButton
            icon="delete"
            danger
            label={t('emojis.deleteLabel', { name })}
            onClick={(event) => onDelete(emoji, event.currentTarget)}
          />
        </span>
      </td>
    </tr>
  )
}

/**
 * Returns a fragment of exactly four cells, which sit directly in the row of the caller. The badge
 * appears only if the emoji is limited to certain roles, and a missing creator gets a text of its
 * own in place of an avatar.
 */
function EmojiDetails({ emoji }: { emoji: CommunityEmoji }) {
  const { t } = useCommunitySettingsI18n()
  const { name, roleIds, creator, usageCount, createdAt } = emoji
  return (
    <>
      <td>
        <span className="adm-code">
          <code>{`:${name}:`}</code>
          {roleIds.length > 0 && (
            <Tooltip content={t('emojis.restrictedHelp')}>
              {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches its explanation. */}
              <span tabIndex={0}>
                <Badge tone="outline" icon="lock">
                  {t('emojis.restricted')}
                </Badge>
              </span>
            </Tooltip>
          )}
        </span>
      </td>
      <td>
        {creator ? (
          <span className="adm-person">
            <Avatar person={toBasicPersonView(creator)} size={24} decorative />
            <span className="qv-truncate">{creator.displayName}</span>
          </span>
        ) : (
          <span className="qv-c-3">{t('emojis.unknownUploader')}</span>
        )}
      </td>
      <td>{t('emojis.usage', { count: usageCount })}</td>
      <td>
        <RelativeTime date={createdAt} />
      </td>
    </>
  )
}
