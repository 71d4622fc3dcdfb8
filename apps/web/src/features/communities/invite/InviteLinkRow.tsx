import { Input } from '@kelva/ui'
import type { ReactNode } from 'react'
import { maskInviteLink, useStreamerMode } from '../../../core/account/streamerMode'
import './linkRow.css'

interface InviteLinkRowProps {
  link: string
  label: string
  /** The button that copies the link. */
  children: ReactNode
}

/** An invite link. Its code is hidden in streamer mode. */
export function InviteLinkRow({ link, label, children }: InviteLinkRowProps) {
  const isStreaming = useStreamerMode()
  return (
    <div className="invite-link-row">
      <Input
        readOnly
        aria-label={label}
        value={isStreaming ? maskInviteLink(link) : link}
        onFocus={(event) => event.target.select()}
      />
      {children}
    </div>
  )
}
