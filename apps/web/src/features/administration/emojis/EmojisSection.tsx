/*
 * Loads a community's emoji and lays out the upload block, one block per kind and the dialog for
 * deleting. The quota is worked out once here from the loaded list, and both the uploads and the
 * tables use it. Pressing delete stores the emoji together with a neighbouring button, which
 * mounts the dialog; after a successful deletion the focus goes to that neighbour or to the list
 * area.
 */
import type { CommunityEmoji } from '@kelva/contract/integrations'
import { claimFocus, EmptyState, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import { deleteEmoji, settingsKeys, useCommunityEmojis } from '../api'
import { useInvalidateOnDispatch } from '../realtime'
import type { SectionProps } from '../sections'
import { EmojiKindBlock } from './EmojiKindBlock'
import { EmojiUploadBlock } from './EmojiUploadBlock'
import { DEFAULT_EMOJI_LIMITS, EMOJI_KINDS, emojiQuota } from './emojiRules'
import '../lists.css'
import './emojis.css'

const EVENTS = ['COMMUNITY_EMOJIS_UPDATE'] as const
/**
 * One shared array, so that the children get the same reference on every render while there is no
 * data.
 */
const NONE: readonly CommunityEmoji[] = []

/** The same button in the next row, or else in the one before. */
function neighbourOf(button: HTMLElement): HTMLElement | undefined {
  // Finds the delete buttons by their class, in document order and within the same table, so the
  // focus never jumps to the other kind. Another element with that class in the table would become
  // a candidate too.
  const buttons = [...(button.closest('table')?.querySelectorAll<HTMLElement>('.is-danger') ?? [])]
  const place = buttons.indexOf(button)
  // Of three buttons, the first leads to the second and the last back to the second. A single
  // button gives undefined, as both places lie outside the array.
  return buttons[place + 1] ?? buttons[place - 1]
}

/** The community's own emoji: adding files, and renaming and deleting what is there. */
export function EmojisSection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const query = useCommunityEmojis(communityId)
  // Changes made by other people arrive as this event and make the list stale, so it loads again.
  useInvalidateOnDispatch(communityId, EVENTS, settingsKeys.emojis(communityId))
  // The neighbour is looked up when delete is pressed, because afterwards the row can no longer be
  // found in the table.
  const [deleting, setDeleting] = useState<{ emoji: CommunityEmoji; neighbour?: HTMLElement } | null>(null)
  const lists = useRef<HTMLDivElement>(null)
  const { emojis = NONE, limits = DEFAULT_EMOJI_LIMITS } = query.data ?? {}
  const quota = emojiQuota(emojis, limits)
  return (
    <>
      <p className="qv-t-body qv-c-2 adm-list-lead">{t('emojis.lead')}</p>
      <EmojiUploadBlock
        communityId={communityId}
        emojis={emojis}
        caps={limits}
        quota={quota}
        isLoaded={query.data !== undefined}
      />
      <div ref={lists} tabIndex={-1} className="adm-list-area adm-emoji-lists">
        <LoadedData query={query} rows={5} avatars>
          {() =>
            emojis.length === 0 ? (
              <EmptyState
                kind="no-messages"
                size={110}
                headingLevel={3}
                title={t('emojis.emptyTitle')}
                description={t('emojis.emptyDescription')}
              />
            ) : (
              EMOJI_KINDS.map((kind) => (
                <EmojiKindBlock
                  key={kind}
                  communityId={communityId}
                  kind={kind}
                  emojis={emojis}
                  quota={quota[kind]}
                  onDelete={(emoji, button) => setDeleting({ emoji, neighbour: neighbourOf(button) })}
                />
              ))
            )
          }
        </LoadedData>
      </div>
      {deleting && (
        <DeleteEmojiDialog
          communityId={communityId}
          emoji={deleting.emoji}
          onDeleted={() => {
            // The neighbour may have left the document while the dialog was open, for instance if
            // somebody else deleted that emoji too. The list area has a tabIndex of −1, so it can
            // take the focus instead.
            const next = deleting.neighbour?.isConnected ? deleting.neighbour : lists.current
            if (next) claimFocus(next)
          }}
          onClose={() => setDeleting(null)}
        />
      )}
    </>
  )
}

interface DeleteEmojiDialogProps extends SectionProps {
  emoji: CommunityEmoji
  /** Called once the row is gone, and with it the button that had the focus. */
  onDeleted: () => void
  onClose: () => void
}

function DeleteEmojiDialog({ communityId, emoji: { id, name }, onDeleted, onClose }: DeleteEmojiDialogProps) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  return (
    <AsyncConfirmDialog
      destructive
      title={t('emojis.deleteTitle', { name })}
      description={t('emojis.deleteDescription')}
      confirmLabel={t('emojis.deleteConfirm')}
      onConfirm={async () => {
        // The order matters: a refused deletion throws here, so the focus is not moved and no
        // success is announced. The focus can only be moved once the row has gone.
        await deleteEmoji(queryClient, communityId, id)
        onDeleted()
        toast({ tone: 'success', title: t('emojis.deleted') })
      }}
      onClose={onClose}
    />
  )
}
