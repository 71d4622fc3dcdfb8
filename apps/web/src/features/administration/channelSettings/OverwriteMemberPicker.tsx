import { LIMITS } from '@kelva/contract/limits'
import type { Member, Snowflake } from '@kelva/contract/records'
import { IconButton, Input, ResponsivePopover, Skeleton } from '@kelva/ui'
import { useState } from 'react'
import { useCommunityMembers } from '../../../core/communities/communities'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { LoadErrorCallout } from '../../../shell/settingsKit'
import { MemberName } from '../members/MemberName'
import './channelSettings.css'

const SHOWN_MEMBERS = 8

interface OverwriteMemberPickerProps {
  communityId: Snowflake
  /** People who have an overwrite already. */
  exclude: { has: (userId: Snowflake) => boolean }
  onPick: (member: Member) => void
}

export function OverwriteMemberPicker({ communityId, exclude, onPick }: OverwriteMemberPickerProps) {
  const { t } = useI18nNamespace('community')
  const [isOpen, setIsOpen] = useState(false)
  const label = t('channelSettings.addMember')
  return (
    <ResponsivePopover
      open={isOpen}
      onOpenChange={setIsOpen}
      align="end"
      label={label}
      trigger={<IconButton icon="invite" size="sm" label={label} />}
    >
      <MemberSearch
        communityId={communityId}
        exclude={exclude}
        onPick={(member) => {
          setIsOpen(false)
          onPick(member)
        }}
      />
    </ResponsivePopover>
  )
}

/** Mounted while the picker is open, so that each time begins with an empty search. */
function MemberSearch({ communityId, exclude, onPick }: OverwriteMemberPickerProps) {
  const { t } = useI18nNamespace('community')
  const [text, setText] = useState('')
  const query = useCommunityMembers(communityId, text.trim())
  const found = (query.data?.pages ?? [])
    .flatMap(({ members }) => members)
    .filter(({ user }) => !exclude.has(user.id))
    .slice(0, SHOWN_MEMBERS)
  const search = t('createChannel.memberSearch')
  return (
    <div className="chs-picker">
      <Input
        size="sm"
        icon="search"
        autoFocus
        autoComplete="off"
        aria-label={search}
        placeholder={search}
        maxLength={LIMITS.memberSearchLength}
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      {found.map((member) => (
        <button key={member.user.id} type="button" className="chs-found" onClick={() => onPick(member)}>
          <MemberName member={member} size={28} />
        </button>
      ))}
      {found.length === 0 &&
        (query.isFetching ? (
          <Skeleton h={28} />
        ) : query.error ? (
          <LoadErrorCallout error={query.error} onRetry={query.refetch} />
        ) : (
          <p className="qv-t-sm qv-c-3">{t('channelSettings.noMembers')}</p>
        ))}
    </div>
  )
}
