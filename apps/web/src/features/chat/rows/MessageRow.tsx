/*
 * Renders one entry of the message list: its dividers first, then either a system event or a
 * user's message. `isSystemMessage` makes that choice, and system events are split once more into
 * changes of a group conversation and all others. What a row shows comes in through its props,
 * with hooks for what can change without them.
 */
import type { LocaleCode, Snowflake } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { groupDmSystemEvent } from '../../../core/people/conversations'
import { recordRow } from '../../../shell/parts/recordRow'
import type { AuthorView } from '../list/authorViews'
import { isSystemMessage, type MessageRowModel } from '../list/messageRows'
import { useChatActions } from '../view/chatActions'
import type { ChatPermissions } from '../view/permissions'
import { RowDividers } from './RowDividers'
import { GroupSystemRow, SystemRow } from './SystemRow'
import { UserMessage } from './UserMessage'
import { type NameOf, useShownName } from './useShownName'
import { useToday } from './useToday'

export interface MessageRowProps {
  row: MessageRowModel
  author: AuthorView
  /** The author of the message that this one replies to. */
  replyAuthor: PersonView | null
  /** The message mentions the reader. */
  mention: boolean
  highlight: boolean
  editing: boolean
  meId: Snowflake | null
  perms: ChatPermissions
  quick: readonly string[]
  developerMode: boolean
  compact: boolean
  locale: LocaleCode
  nameOf: NameOf
}

/** One entry of the message list. Rendered again only when one of its props changes. */
export const MessageRow = recordRow(function MessageRow(props: MessageRowProps) {
  // The result is dropped, so the call matters only for the render that the hook can cause. No
  // prop of the row has to change when a new day begins.
  useToday()
  return (
    <>
      <RowDividers row={props.row} />
      {isSystemMessage(props.row.msg) ? <SystemEvent {...props} /> : <UserMessage {...props} />}
    </>
  )
})

/**
 * A message that `groupDmSystemEvent` recognizes goes to the row for group changes; a null result
 * leads to the general one.
 */
function SystemEvent({ row: { msg }, highlight, nameOf }: MessageRowProps) {
  const actions = useChatActions()
  // Looked up before the choice because hooks must run in the same order on each render. The group
  // row finds its own names and does not use this one.
  const name = useShownName(nameOf, msg.author?.id)
  const groupEvent = groupDmSystemEvent(msg)
  return (
    <div className={highlight ? 'qv-sysmsg-wrap is-highlight' : 'qv-sysmsg-wrap'} data-msg-id={msg.id}>
      {groupEvent ? (
        <GroupSystemRow message={msg} event={groupEvent} nameOf={nameOf} />
      ) : (
        <SystemRow message={msg} name={name} actions={actions} />
      )}
    </div>
  )
}
