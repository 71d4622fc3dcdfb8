/*
 * Lists accounts by a search text and a filter, both kept in the page's address, so a link or a
 * reload brings back the same list. The search text is trimmed and debounced on its way to the
 * query, while a filter takes effect at once. Each row links to the page of its account.
 */
import type { StaffUserRow } from '@kelva/contract/staff/accounts'
import { USER_FILTERS } from '@kelva/contract/staff/choices'
import { EmptyState } from '@kelva/ui'
import { Link } from 'react-router'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { path } from '../../../core/server/api'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { DirectoryFilters, FilterChoice, oneOf } from '../directory/DirectoryFilters'
import {
  StaffList,
  StaffPersonChip,
  StaffRoleBadge,
  StaffSectionHeader,
  UserStateBadge,
  useAddressFilter,
  useStaffI18n,
} from '../kit'
import { useStaffUsers } from './api'
import '../directory/directory.css'
import '../kit/staffLists.css'

/** All accounts, with a search for everything that may be known about a person. */
export function StaffUsersPage() {
  const { t } = useStaffI18n()
  const [search, setSearch] = useAddressFilter('q')
  const [address, setFilter] = useAddressFilter('filter', 'all')
  // The address can hold any text, so it is matched against the known filters first: "herkes" is
  // not one of them and ends as "all".
  const filter = oneOf(USER_FILTERS, address)
  // Trimming comes before the debounce, so blanks alone do not change the value: two spaces stay
  // '', which the request sends as null. Debouncing the raw text would treat them as a new search.
  const query = useStaffUsers({ q: useDebouncedValue(search.trim()), filter })
  return (
    <>
      <StaffSectionHeader title={t('sections.users')} description={t('users.lead')} />
      <DirectoryFilters of="users" search={search} onSearch={setSearch}>
        <FilterChoice
          label={t('users.filter')}
          texts="users.filters"
          values={USER_FILTERS}
          value={filter}
          onChange={setFilter}
        />
      </DirectoryFilters>
      <StaffList
        query={query}
        rows={6}
        empty={<EmptyState kind="no-search-results" title={t('users.empty')} description={t('users.emptyHelp')} />}
      >
        {(users) => (
          <ul className="staff-sheet">
            {users.map((row) => (
              <li key={row.user.id}>
                <UserRow {...row} />
              </li>
            ))}
          </ul>
        )}
      </StaffList>
    </>
  )
}

const UserRow = recordRow(function UserRow({ user, emailMasked, staffRole, state, createdAt }: StaffUserRow) {
  // An account without a masked address shows just its handle; the filter keeps the separator from
  // trailing behind it.
  const known = [`@${user.username}`, emailMasked].filter(Boolean).join(' · ')
  return (
    <Link to={path`/staff/users/${user.id}`} className="staff-sheet-row" data-testid="staff-user-row">
      <StaffPersonChip user={user} sub={known} />
      {staffRole && <StaffRoleBadge role={staffRole} />}
      <UserStateBadge state={state} />
      <span className="staff-directory-end qv-t-caption qv-c-3">
        <RelativeTime date={createdAt} />
      </span>
    </Link>
  )
}, 'tr')
