/*
 * Shows the top bar of a channel with an inbox dot and a working members toggle, which starts
 * switched on.
 */
import { Topbar } from '@kelva/ui'
import { useState } from 'react'
import { SAMPLE_CHANNEL_TOPIC } from '../sample/messages'

export function TopbarStory() {
  const [membersOn, setMembersOn] = useState(true)
  return (
    <Topbar
      title="genel-sohbet"
      description={SAMPLE_CHANNEL_TOPIC}
      inboxDot
      membersOn={membersOn}
      onToggleMembers={setMembersOn}
    />
  )
}
