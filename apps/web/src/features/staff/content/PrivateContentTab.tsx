import type { Snowflake } from '@kelva/contract/records'
import { GRANT_WINDOW } from '@kelva/contract/staff/content'
import { Banner } from '@kelva/ui'
import { useRef, useState } from 'react'
import { useStaffI18n } from '../kit'
import { ConversationLookup } from './ConversationLookup'
import { GrantHistory } from './GrantHistory'
import { GrantRequestForm } from './GrantRequestForm'
import '../kit/staffGrids.css'

/** The access to private conversations: it needs a written reason and a second person, and lasts one hour. */
export function PrivateContentTab({ initialMessageId }: { initialMessageId: Snowflake }) {
  const { t } = useStaffI18n()
  const [channelId, setChannelId] = useState('')
  const channelField = useRef<HTMLInputElement>(null)

  function pick(id: Snowflake) {
    setChannelId(id)
    // In narrow windows the form is out of view, and its next field is the time.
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
