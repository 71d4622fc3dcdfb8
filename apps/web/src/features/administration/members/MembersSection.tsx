import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { claimFocus, EmptyState, Input, SelectField } from '@kelva/ui'
import { useMemo, useRef, useState } from 'react'
import { useCommunityMembers } from '../../../core/communities/communities'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { useMissingMembers } from '../../../core/people/useMissingMembers'
import { useGatewayStore } from '../../../core/realtime/store'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import type { SectionProps } from '../sections'
import { BulkBar } from './BulkBar'
import { MemberTable } from './MemberTable'
import { useMemberRights } from './useMemberRights'
import { useMemberSelection } from './useMemberSelection'
import { useNewestRecords } from './useNewestRecords'
import '../lists.css'
import './members.css'

/** Everybody in the community, with what can be done to one of them or to several at once. */
export function MembersSection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const count = useGatewayStore((state) => state.communities[communityId]?.memberCount ?? 0)
  const rights = useMemberRights(communityId)
  const [text, setText] = useState('')
  const [chosenRole, setChosenRole] = useState<Snowflake>('')
  // A role that somebody deletes meanwhile filters nothing.
  const roleId = rights.roles.some(({ id }) => id === chosenRole) ? chosenRole : ''
  const search = useDebouncedValue(text.trim().slice(0, LIMITS.memberSearchLength))
  const query = useCommunityMembers(communityId, search, roleId)
  const members = useNewestRecords(communityId, query.data?.pages)
  // Who is online is known only of members whom this page has asked for.
  useMissingMembers(
    communityId,
    useMemo(() => members.map(({ user }) => user.id), [members]),
  )
  const selection = useMemberSelection(members, rights)
  const list = useRef<HTMLDivElement>(null)
  return (
    <div className="adm-member-section">
      <p className="qv-t-body qv-c-2 adm-list-lead">{t('members.lead', { count })}</p>
      <div className="adm-member-filters">
        <Input
          icon="search"
          label={t('members.search')}
          placeholder={t('members.searchPlaceholder')}
          autoComplete="off"
          maxLength={LIMITS.memberSearchLength}
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        <SelectField
          label={t('members.roleFilter')}
          value={roleId}
          onChange={(event) => setChosenRole(event.target.value)}
        >
          <option value="">{t('members.allRoles')}</option>
          {rights.roles.map(({ id, name }) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </SelectField>
      </div>
      <div ref={list} tabIndex={-1} className="adm-list-area">
        <LoadedData query={query} rows={8} avatars>
          {() =>
            members.length > 0 ? (
              <>
                <MemberTable members={members} rights={rights} selection={selection} />
                <LoadMore byPress query={query} label={t('states.loadMore')} />
              </>
            ) : (
              <EmptyState
                kind="no-search-results"
                size={110}
                headingLevel={3}
                title={t('members.noResults')}
                description={t('members.noResultsHelp')}
              />
            )
          }
        </LoadedData>
      </div>
      {rights.mayAct && (
        <BulkBar
          members={members.filter(({ user }) => selection.selected.has(user.id))}
          rights={rights}
          onClear={() => {
            selection.clear()
            if (list.current) claimFocus(list.current)
          }}
        />
      )}
    </div>
  )
}
