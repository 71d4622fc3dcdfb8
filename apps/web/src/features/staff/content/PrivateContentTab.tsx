import type { Snowflake } from '@kelva/contract/records'
import { GRANT_WINDOW } from '@kelva/contract/staff/content'
import { Banner } from '@kelva/ui'
import { useRef, useState } from 'react'
import { useStaffI18n } from '../kit'
import { ConversationLookup } from './ConversationLookup'
import { GrantHistory } from './GrantHistory'
import { GrantRequestForm } from './GrantRequestForm'
import '../kit/staffGrids.css'

/** The way into private conversations: a written reason, a second person, one hour. */
export function PrivateContentTab({ initialMessageId }: { initialMessageId: Snowflake }) {
  const { t } = useStaffI18n()
  const [channelId, setChannelId] = useState('')
  const channelField = useRef<HTMLInputElement>(null)

  function pick(id: Snowflake) {
    setChannelId(id)
    // On narrow windows the form is out of sight; the moment is asked for next.
    channelField.current?.focus()
  }
  return (
    <>
      <Banner tone="warning" icon="lock">
        {t('content.grants.lead', { window: GRANT_WINDOW })}
      </Banner>
      <div className="staff-panels">
        <GrantRequestForm
          initialMessageId={initialMessageId}
          channelId={channelId}
          channelField={channelField}
          onChannel={setChannelId}
        />
        <ConversationLookup onPick={pick} />
      </div>
      <GrantHistory />
    </>
  )
}
