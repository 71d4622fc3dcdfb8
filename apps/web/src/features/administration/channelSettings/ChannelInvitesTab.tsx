/*
 * Lists the invites that lead into one channel, with buttons to create, copy and revoke them. The
 * invites of the whole community are queried and then filtered by channel. While streamer mode is
 * on, a masked code is what gets displayed, but copying and revoking keep working with the real
 * one. Revoking goes through the tab's state: a row stores its invite there, which mounts
 * RevokeDialog.
 */
import type { Invite } from '@kelva/contract/communities'
import { Badge, Button, claimFocus, EmptyState, IconButton, Skeleton, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { maskInviteLink, useStreamerMode } from '../../../core/account/streamerMode'
import { useCommunityInvites } from '../../../core/communities/communities'
import { openModal } from '../../../core/frame/shellStores'
import { copyText } from '../../../core/host/clipboard'
import { inviteUrl } from '../../../core/people/conversations'
import { formatShortDateTime } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { LoadErrorCallout } from '../../../shell/settingsKit'
import { revokeInvite } from '../api'
import type { ChannelSectionProps } from './sections'
import '../lists.css'

/** The links that lead into one channel. */
export function ChannelInvitesTab({ communityId, channelId }: ChannelSectionProps) {
  const { t } = useI18nNamespace('community')
  const { data, error, refetch } = useCommunityInvites(communityId)
  // The invite awaiting confirmation, or null while the dialog is closed.
  const [revoking, setRevoking] = useState<Invite | null>(null)
  // Receives the focus after a revocation. This button sits in the toolbar outside the table, so
  // it is still there when the row, or even the whole table, is gone.
  const createButton = useRef<HTMLButtonElement>(null)
  const isStreaming = useStreamerMode()
  // Others may be watching: this also replaces the code in accessible names and titles.
  const shownCode = ({ code }: Invite) => (isStreaming ? maskInviteLink(code) : code)
  // Stays undefined until the query has data, which is different from an empty array. Undefined
  // leads to the error callout or the skeleton, an empty array to the empty state. Since the error
  // is looked at only without data, a failed refetch does not replace invites that are already
  // there.
  const invites = data?.filter((invite) => invite.channelId === channelId)
  return (
    <>
      <div className="adm-toolbar">
        <p className="qv-t-body qv-c-2">{t('channelSettings.invitesHelp')}</p>
        <Button ref={createButton} icon="invite" onClick={() => openModal({ kind: 'invite', communityId, channelId })}>
          {t('channelSettings.createInvite')}
        </Button>
      </div>
      {!invites ? (
        error ? (
          <LoadErrorCallout error={error} onRetry={refetch} />
        ) : (
          <Skeleton h={120} r={14} />
        )
      ) : invites.length > 0 ? (
        <InviteTable invites={invites} shownCode={shownCode} onRevoke={setRevoking} />
      ) : (
        <EmptyState
          kind="no-search-results"
          size={110}
          headingLevel={3}
          title={t('channelSettings.noInvites')}
          description={null}
        />
      )}
      {revoking && (
        <RevokeDialog
          invite={revoking}
          communityId={communityId}
          shownCode={shownCode(revoking)}
          onClose={() => setRevoking(null)}
          onRevoked={() => createButton.current && claimFocus(createButton.current)}
        />
      )}
    </>
  )
}

interface InviteTableProps {
  invites: readonly Invite[]
  /**
   * Handed down by the tab, so that the table and the dialog mask codes by the same rule.
   */
  shownCode: (invite: Invite) => string
  onRevoke: (invite: Invite) => void
}

function InviteTable({ invites, shownCode, onRevoke }: InviteTableProps) {
  const { t } = useI18nNamespace('community')
  const language = useLanguage()
  return (
    <table className="adm-table" aria-label={t('channelSettings.sections.invites')}>
      <thead>
        <tr>
          <th scope="col">{t('channelSettings.inviteCode')}</th>
          <th scope="col">{t('channelSettings.inviter')}</th>
          <th scope="col">{t('channelSettings.uses')}</th>
          <th scope="col">{t('channelSettings.expires')}</th>
          <th scope="col">
            <span className="qv-sr">{t('channelSettings.actions')}</span>
          </th>
        </tr>
      </thead>
      <tbody>
        {invites.map((invite) => {
          // A falsy maxUses means no limit and is drawn as ∞: 3 uses with a maxUses of 0 read
          // "3/∞", with a maxUses of 10 "3/10". An invite without expiresAt gets a fixed text
          // instead of a date. The real code serves as the row's key, so rows stay distinct even
          // if their masked codes look alike.
          const { code, inviter, uses, maxUses, expiresAt, temporary } = invite
          return (
            <tr key={code}>
              <td>
                <span className="adm-code">
                  <CodeButton code={code} shown={shownCode(invite)} />
                  {temporary && <Badge tone="warning">{t('invite.temporaryShort')}</Badge>}
                </span>
              </td>
              <td>{inviter?.displayName ?? '—'}</td>
              <td data-label={t('channelSettings.uses')}>{`${uses}/${maxUses || '∞'}`}</td>
              <td data-label={t('channelSettings.expires')}>
                {expiresAt ? formatShortDateTime(new Date(expiresAt), language) : t('invite.age.0')}
              </td>
              <td>
                <IconButton
                  icon="delete"
                  size="sm"
                  danger
                  label={t('channelSettings.revoke', { code: shownCode(invite) })}
                  onClick={() => onRevoke(invite)}
                />
              </td>
            </tr>
          )
        })}
      </tbody>
    </table>
  )
}

/** Copies the invite's link. */
function CodeButton({ code, shown }: { code: string; shown: string }) {
  const { t } = useI18nNamespace('community')
  const { toast } = useToast()
  // Builds the link from the real code, not from the shown text, so the copied link also works
  // while the code is masked.
  async function copy() {
    // The toast depends on the result of copyText: if that is falsy, nothing is announced.
    if (await copyText(inviteUrl(code))) toast({ id: 'copied', tone: 'success', title: t('invite.copied') })
  }
  return (
    <button type="button" className="qv-link" onClick={copy}>
      {shown}
    </button>
  )
}

interface RevokeDialogProps {
  communityId: string
  invite: Invite
  /**
   * Already masked where necessary. The dialog must use this in its texts and keep invite.code for
   * the request.
   */
  shownCode: string
  onClose: () => void
  /** Called once the row is gone, and with it the button that had the focus. */
  onRevoked: () => void
}

function RevokeDialog({ communityId, invite, shownCode, onClose, onRevoked }: RevokeDialogProps) {
  const { t } = useI18nNamespace('community')
  const { toast } = useToast()
  const queryClient = useQueryClient()
  return (
    <AsyncConfirmDialog
      title={t('channelSettings.revokeTitle', { code: shownCode })}
      description={t('channelSettings.revokeBody')}
      confirmLabel={t('channelSettings.revokeConfirm')}
      destructive
      onConfirm={async () => {
        // Focus and toast wait for the request. If it is rejected, both are skipped and the error
        // goes to the confirm dialog that called this function.
        await revokeInvite(queryClient, communityId, invite.code)
        onRevoked()
        toast({ tone: 'success', title: t('channelSettings.revoked') })
      }}
      onClose={onClose}
    />
  )
}
