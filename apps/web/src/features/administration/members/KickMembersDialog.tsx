import { LIMITS } from '@kelva/contract/limits'
import type { Member } from '@kelva/contract/records'
import { TextArea } from '@kelva/ui'
import { useState } from 'react'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { kickMember } from '../api'
import type { SectionProps } from '../sections'
import { memberDisplayName, useMemberRun } from './useMemberRun'

const NAMED = 6
interface KickMembersDialogProps extends SectionProps {
  /** The members selected when the dialog opened: the selection shrinks with everybody who is removed. */
  members: readonly Member[]
  onKicked: () => void
  onClose: () => void
}

export function KickMembersDialog({ communityId, members, onKicked, onClose }: KickMembersDialogProps) {
  const { t } = useCommunitySettingsI18n()
  const { progress, run } = useMemberRun(communityId)
  const [reason, setReason] = useState('')
  const count = members.length
  return (
    <AsyncConfirmDialog
      title={t('members.bulk.kickTitle', { count })}
      description={t('members.bulk.kickDescription', { count })}
      confirmLabel={t('members.bulk.kickConfirm', { count })}
      destructive
      onConfirm={async () => {
        await run(
          members,
          ({ user }) => kickMember(communityId, user.id, reason.trim()),
          (kicked) => t('members.bulk.kicked', { count: kicked }),
        )
        onKicked()
      }}
      onClose={onClose}
    >
      <ul className="adm-kick-names">
        {members.slice(0, NAMED).map((member) => (
          <li key={member.user.id} className="qv-truncate">
            {memberDisplayName(member)}
          </li>
        ))}
        {count > NAMED && <li className="qv-c-3">{t('members.bulk.andMore', { count: count - NAMED })}</li>}
      </ul>
      <TextArea
        label={t('members.bulk.reason')}
        rows={2}
        maxLength={LIMITS.reasonLength}
        counter
        value={reason}
        onChange={(event) => setReason(event.target.value)}
      />
      {progress && (
        <p role="status" className="qv-t-sm qv-c-2 adm-kick-progress">
          {t('members.bulk.progress', { ...progress })}
        </p>
      )}
    </AsyncConfirmDialog>
  )
}
