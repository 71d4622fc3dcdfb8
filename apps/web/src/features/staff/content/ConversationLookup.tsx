/*
 * Looks up the private conversations of one account and lets the user pick one for the parent. The
 * typed name, the found rows and the state of the request live only in this component, without a
 * query cache. A submit clears the old rows, asks the server and shows a table or a note that
 * there are none.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { PrivateConversation } from '@kelva/contract/staff/content'
import { Button, Input } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { RelativeTime } from '../../../shell/parts/dates'
import { MISSING, StaffPanel, StaffTable, useStaffI18n, useStaffSubmission } from '../kit'
import { findConversations } from './api'

/** The conversations of an account. Requested anew each time, since every look is recorded in the audit log. */
export function ConversationLookup({ onPick }: { onPick: (channelId: Snowflake) => void }) {
  const { t } = useStaffI18n()
  const { isSending, error, submit } = useStaffSubmission()
  const [typed, setTyped] = useState('')
  // Null means that there is no answer yet, an empty array that the account has no conversations;
  // only the latter shows the note.
  const [found, setFound] = useState<PrivateConversation[] | null>(null)

  function look(event: FormEvent) {
    event.preventDefault()
    // Spaces alone send no request, so they leave the present result in place.
    const user = typed.trim()
    if (!user) return
    void submit(async () => {
      // Cleared before the request, so that after a failure the rows of the previous account do
      // not stand under the new name.
      setFound(null)
      setFound((await findConversations(user)).items)
    })
  }

  return (
    <StaffPanel title={t('content.grants.lookup')} description={t('content.grants.lookupHelp')}>
      <form className="staff-lookup" autoComplete="off" onSubmit={look}>
        <Input
          label={t('content.grants.lookupUser')}
          icon="mention"
          maxLength={64}
          spellCheck={false}
          autoCapitalize="none"
          value={typed}
          onChange={(event) => setTyped(event.target.value)}
        />
        <Button type="submit" variant="secondary" loading={isSending}>
          {t('content.grants.list')}
        </Button>
      </form>
      <DialogError text={error} />
      {found?.length === 0 && <p className="qv-t-sm qv-c-3">{t('content.grants.noConversations')}</p>}
      {found && found.length > 0 && (
        <StaffTable
          label={t('content.grants.lookup')}
          columns={[
            { label: t('content.grants.participants') },
            { label: t('content.grants.lastMessage') },
            { label: t('content.grants.pick'), hidden: true },
          ]}
        >
          {found.map((conversation) => (
            <Conversation key={conversation.channelId} conversation={conversation} onPick={onPick} />
          ))}
        </StaffTable>
      )}
    </StaffPanel>
  )
}

interface ConversationProps {
  conversation: PrivateConversation
  onPick: (channelId: Snowflake) => void
}

function Conversation({ conversation, onPick }: ConversationProps) {
  const { t } = useStaffI18n()
  const { channelId, type, name, participants, lastMessageAt } = conversation
  const group = type === 'GROUP_DM' ? `${name || t('content.grants.groupDm')} · ` : ''
  return (
    <tr>
      <td>{group + participants.map(({ username }) => `@${username}`).join(', ')}</td>
      <td>{lastMessageAt ? <RelativeTime date={lastMessageAt} /> : MISSING}</td>
      <td>
        <Button size="sm" variant="secondary" onClick={() => onPick(channelId)}>
          {t('content.grants.pick')}
        </Button>
      </td>
    </tr>
  )
}
