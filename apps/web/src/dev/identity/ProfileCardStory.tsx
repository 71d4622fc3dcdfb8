/*
 * Shows a profile card and repeats the last message sent from it below.
 */
import { ProfileCard } from '@kelva/ui'
import { useState } from 'react'
import { SAMPLE_PROFILE } from '../sample/profile'

export function ProfileCardStory() {
  // The empty string means that nothing was sent and hides the line; a later message replaces the
  // earlier one.
  const [sent, setSent] = useState('')
  return (
    <div className="qv-stage col">
      <ProfileCard {...SAMPLE_PROFILE} onSendMessage={setSent} />
      {sent && (
        <div className="qv-t-caption qv-c-3" role="status">
          Gönderildi: {sent}
        </div>
      )}
    </div>
  )
}
