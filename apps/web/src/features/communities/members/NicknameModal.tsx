/*
 * Edits one nickname in a form, filled from the member's record until the user types. The record
 * comes from the community's own membership for the signed-in user and from useMemberTarget for
 * others. Saving and resetting share one path, which sends the change, invalidates the cached
 * member queries, shows a toast and closes the dialog.
 */
import { LIMITS } from '@kelva/contract/limits'
import { Button, Input, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { communityKeys } from '../../../core/communities/communities'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { updateMember } from './api'
import type { MemberDialogProps } from './memberDialogs'
import { MemberTargetHeader, useMemberTarget } from './memberTarget'

/** Sets the nickname of a member, or the user's own, for one community. */
export function NicknameModal({ communityId, userId, onClose }: MemberDialogProps) {
  const { t } = useTranslation('community')
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const isSelf = useGatewayStore((state) => state.me?.id === userId)
  const own = useGatewayStore((state) => state.communities[communityId]?.member)
  const target = useMemberTarget(communityId, userId)
  // Null means untouched, so a record that loads late still fills the field. After the first
  // change the typed text wins, even when it is empty.
  const [typed, setTyped] = useState<string | null>(null)
  const { isSending, error, submit } = useSubmission(useApiErrorText())

  const member = isSelf ? own : target.member
  const current = member?.nickname ?? ''
  // An empty field would remove the nickname, so nothing can be saved until it is known.
  const canSave = member !== undefined || typed !== null

  // Null removes the nickname. If the request fails, the lines after it are skipped: the dialog
  // stays open and no success is announced.
  const save = (nickname: string | null) =>
    submit(async () => {
      await updateMember(communityId, isSelf ? '@me' : userId, { nickname })
      // The member lists and the single record are cached under separate keys, so both must be
      // invalidated. Neither is awaited, so closing does not wait for new data.
      void queryClient.invalidateQueries({ queryKey: communityKeys.membersAll(communityId) })
      void queryClient.invalidateQueries({ queryKey: communityKeys.member(communityId, userId) })
      toast({ id: 'nickname-saved', tone: 'success', title: t('nickname.saved') })
      onClose()
    })

  // The text is trimmed before it is sent: " Ada " becomes "Ada", and a field of spaces becomes
  // null, which removes the nickname just as the reset button does.
  return (
    <FormDialog
      title={t(isSelf ? 'nickname.titleSelf' : 'nickname.title')}
      description={t('nickname.description')}
      submitLabel={t('actions.save')}
      canSubmit={canSave}
      isSending={isSending}
      onSubmit={() => void save((typed ?? current).trim() || null)}
      onClose={onClose}
      otherAction={
        <Button variant="ghost" disabled={isSending || !current} onClick={() => save(null)}>
          {t('nickname.reset')}
        </Button>
      }
    >
      {!isSelf && <MemberTargetHeader {...target} />}
      <Input
        label={t('nickname.label')}
        placeholder={target.user?.displayName}
        maxLength={LIMITS.nicknameLength}
        autoFocus
        value={typed ?? current}
        onChange={(event) => setTyped(event.target.value)}
      />
      <DialogError text={error} />
    </FormDialog>
  )
}
