/** Confirmations of the actions that end somebody's membership. */

import { DELETE_MESSAGE_WINDOWS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { RadioGroup, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { invalidateCommunity } from '../../../core/communities/communities'
import { useIsCommunityOwner } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { stillHere } from '../../../core/routes/stillHere'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { banMember, kickMember, leaveCommunity } from './api'
import type { MemberDialogProps } from './memberDialogs'
import { MemberTargetHeader, useMemberTarget } from './memberTarget'
import { ReasonField, sentReason } from './ReasonField'

/** The community's name when the dialog opened: the community may disappear before the answer arrives. */
function useNameAtOpening(communityId: Snowflake): string {
  // The initializer runs once, on mounting, and reads the store without subscribing, so later
  // changes to the community do not reach the dialog.
  const [name] = useState(() => useGatewayStore.getState().communities[communityId]?.name ?? '')
  return name
}

/**
 * Asks for an optional reason and removes the member. The target hook keeps the person's last
 * known record, so the header and the toast can still name them after they have left the store.
 */
export function KickModal({ communityId, userId, onClose }: MemberDialogProps) {
  const { t } = useTranslation('community')
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const community = useNameAtOpening(communityId)
  const target = useMemberTarget(communityId, userId)
  const [reason, setReason] = useState('')
  const { name } = target
  return (
    <AsyncConfirmDialog
      title={t('kick.title', { name })}
      description={t('kick.description', { name, community })}
      confirmLabel={t('kick.confirm')}
      destructive
      onClose={onClose}
      onConfirm={async () => {
        // Has to succeed first: when it throws, neither the refresh nor the success toast runs,
        // and the error goes to AsyncConfirmDialog.
        await kickMember(communityId, userId, sentReason(reason))
        // Not awaited, so the confirmation does not wait for the community's data to load again.
        void invalidateCommunity(queryClient, communityId)
        toast({ tone: 'success', title: t('kick.done', { name }) })
      }}
    >
      <MemberTargetHeader {...target} />
      <ReasonField value={reason} onChange={setReason} />
    </AsyncConfirmDialog>
  )
}

/**
 * Radio values are strings, so the windows are converted here and turned back into numbers on
 * confirming. Each value is also part of a translation key, so a new window needs its own text
 * under ban.historyOptions.
 */
const HISTORY_OPTIONS = DELETE_MESSAGE_WINDOWS.map(String)

/**
 * Works like the kick dialog, with one more choice: how far back the member's messages are
 * deleted.
 */
export function BanModal({ communityId, userId, onClose }: MemberDialogProps) {
  const { t } = useTranslation('community')
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const target = useMemberTarget(communityId, userId)
  // Starts at zero seconds, so deleting messages takes a deliberate choice.
  const [history, setHistory] = useState('0')
  const [reason, setReason] = useState('')
  const { name } = target
  return (
    <AsyncConfirmDialog
      title={t('ban.title', { name })}
      description={t('ban.description', { name })}
      confirmLabel={t('ban.confirm')}
      destructive
      size="md"
      onClose={onClose}
      onConfirm={async () => {
        // The request takes a number of seconds: the choice "3600" is sent as 3600.
        const deleteMessageSeconds = Number(history)
        await banMember(communityId, userId, { reason: sentReason(reason), deleteMessageSeconds })
        void invalidateCommunity(queryClient, communityId)
        toast({ tone: 'success', title: t('ban.done', { name }) })
      }}
    >
      <MemberTargetHeader {...target} />
      <div>
        <div className="qv-t-label dialog-label">{t('ban.history')}</div>
        <RadioGroup
          label={t('ban.history')}
          value={history}
          options={HISTORY_OPTIONS.map((value) => ({ value, label: t(`ban.historyOptions.${value}`) }))}
          onValueChange={setHistory}
        />
      </div>
      <ReasonField value={reason} onChange={setReason} />
    </AsyncConfirmDialog>
  )
}

/**
 * Needs no user id, since it ends the membership of the signed-in user. For the owner the
 * description changes and confirming is disabled.
 */
export function LeaveModal({ communityId, onClose }: Omit<MemberDialogProps, 'userId'>) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  const { toast } = useToast()
  const name = useNameAtOpening(communityId)
  const isOwner = useIsCommunityOwner(communityId)
  return (
    <AsyncConfirmDialog
      title={t('leave.title', { name })}
      description={isOwner ? t('leave.owner') : t('leave.description', { name })}
      confirmLabel={t('leave.confirm')}
      destructive
      canConfirm={!isOwner}
      onClose={onClose}
      onConfirm={async () => {
        // Must be called before the request, because it notes where the user is now; the function
        // it returns is asked after the answer.
        const isHere = stillHere()
        await leaveCommunity(communityId)
        // The notice of the community's end has the same id, so only one of the two is shown.
        toast({ id: `gone-${communityId}`, tone: 'success', title: t('leave.done', { name }) })
        // Somebody who went elsewhere while waiting is not pulled away to the home page. Replacing
        // the history entry keeps the back button from returning to the community they just left.
        if (isHere()) navigate('/home', { replace: true })
      }}
    />
  )
}
