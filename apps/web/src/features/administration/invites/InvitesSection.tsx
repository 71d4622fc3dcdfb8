/*
 * Shows a community's invites as a table, or an empty state when there are none, and lets the user
 * create or revoke one. Choosing revoke in a row stores that invite in the section's state, which
 * mounts a confirmation dialog; closing the dialog clears the state. The section decides how a
 * code is displayed and hands that form to both the table and the dialog, while the request to
 * revoke still needs the real code.
 */
import type { Invite } from '@kelva/contract/communities'
import { Button, claimFocus, EmptyState, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { maskInviteLink, useStreamerMode } from '../../../core/account/streamerMode'
import { useCommunityInvites } from '../../../core/communities/communities'
import { openModal } from '../../../core/frame/shellStores'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import { revokeInvite } from '../api'
import type { SectionProps } from '../sections'
import { InviteTable } from './InviteTable'
import '../lists.css'

/** Every invite link, with a button that ends it. */
export function InvitesSection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const invites = useCommunityInvites(communityId)
  // The invite itself is kept, not its place in the list, so the dialog still has its data after
  // the list has dropped the row.
  const [revoking, setRevoking] = useState<Invite | null>(null)
  const createButton = useRef<HTMLButtonElement>(null)
  // While others watch, the code is unreadable wherever it appears, accessible names and titles included.
  const isStreaming = useStreamerMode()
  // Worked out during render, so switching streamer mode while the dialog is open also changes the
  // code in its text.
  const shownCode = ({ code }: Invite) => (isStreaming ? maskInviteLink(code) : code)
  return (
    <>
      <div className="adm-toolbar">
        <p className="qv-t-body qv-c-2">{t('invites.lead')}</p>
        <Button ref={createButton} icon="invite" onClick={() => openModal({ kind: 'invite', communityId })}>
          {t('invites.create')}
        </Button>
      </div>
      <LoadedData query={invites} avatars>
        {(list) =>
          list.length > 0 ? (
            <InviteTable invites={list} shownCode={shownCode} onRevoke={setRevoking} />
          ) : (
            <EmptyState
              kind="no-friends"
              size={120}
              headingLevel={3}
              title={t('invites.emptyTitle')}
              description={t('invites.emptyDescription')}
            />
          )
        }
      </LoadedData>
      {revoking && (
        <RevokeDialog
          communityId={communityId}
          invite={revoking}
          shownCode={shownCode(revoking)}
          onClose={() => setRevoking(null)}
          onRevoked={() => createButton.current && claimFocus(createButton.current)}
        />
      )}
    </>
  )
}

interface RevokeDialogProps extends SectionProps {
  invite: Invite
  shownCode: string
  onClose: () => void
  /** Called once the row is gone, and with it the button that had the focus. */
  onRevoked: () => void
}

function RevokeDialog({ communityId, invite, shownCode, onClose, onRevoked }: RevokeDialogProps) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  return (
    <AsyncConfirmDialog
      title={t('invites.revokeTitle')}
      description={t('invites.revokeDescription', { code: shownCode })}
      confirmLabel={t('invites.revoke')}
      destructive
      onConfirm={async () => {
        // Takes the real code, since the shown one may be masked. If this rejects, neither the
        // focus move nor the success toast below happens.
        await revokeInvite(queryClient, communityId, invite.code)
        onRevoked()
        toast({ tone: 'success', title: t('invites.revoked', { code: shownCode }) })
      }}
      onClose={onClose}
    />
  )
}
