/*
 * Lists communities with a search, a filter and a sort order, which are all kept in the page's
 * address. The filter and the sort are narrowed to the known choices and the search text is
 * trimmed and delayed before the three form the query. Each result becomes a row that links to the
 * community's staff record.
 */
import type { StaffCommunityRow } from '@kelva/contract/staff/accounts'
import { COMMUNITY_FILTERS, COMMUNITY_SORTS } from '@kelva/contract/staff/choices'
import { CommunityIcon, EmptyState } from '@kelva/ui'
import { Link } from 'react-router'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { path } from '../../../core/server/api'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { DirectoryFilters, FilterChoice, oneOf } from '../directory/DirectoryFilters'
import { formatStaffNumber, MISSING, StaffList, StaffSectionHeader, useAddressFilter, useStaffI18n } from '../kit'
import { useStaffCommunities } from './api'
import { CommunityFlags } from './CommunityFlags'
import '../directory/directory.css'
import '../kit/staffLists.css'

/** All communities, including suspended ones. */
export function StaffCommunitiesPage() {
  const { t } = useStaffI18n()
  // The search field is bound to this raw text, so typing shows at once and only the copy for the
  // query waits.
  const [search, setSearch] = useAddressFilter('q')
  const [addressFilter, setFilter] = useAddressFilter('filter', 'all')
  const [addressSort, setSort] = useAddressFilter('sort', 'new')
  // The address can be edited by hand, so its values are plain strings. Here they are narrowed to
  // the listed choices, and the controls below get these checked values too, so that they show
  // what is really queried.
  const filter = oneOf(COMMUNITY_FILTERS, addressFilter)
  const sort = oneOf(COMMUNITY_SORTS, addressSort)
  // Trimming comes before the delay, so a trailing space changes nothing: "book" and "book " give
  // the same query. Filter and sort are not delayed and take effect with the next render.
  const query = useStaffCommunities({ q: useDebouncedValue(search.trim()), filter, sort })
  return (
    <>
      <StaffSectionHeader title={t('sections.communities')} description={t('communities.lead')} />
      <DirectoryFilters of="communities" search={search} onSearch={setSearch}>
        <FilterChoice
          label={t('communities.filter')}
          texts="communities.filters"
          values={COMMUNITY_FILTERS}
          value={filter}
          onChange={setFilter}
        />
        <FilterChoice
          label={t('communities.sort')}
          texts="communities.sorts"
          values={COMMUNITY_SORTS}
          value={sort}
          onChange={setSort}
        />
      </DirectoryFilters>
      <StaffList
        query={query}
        rows={6}
        empty={
          <EmptyState kind="no-communities" title={t('communities.empty')} description={t('communities.emptyHelp')} />
        }
      >
        {(communities) => (
          <ul className="staff-sheet">
            {communities.map((community) => (
              <li key={community.id}>
                <CommunityRow community={community} />
              </li>
            ))}
          </ul>
        )}
      </StaffList>
    </>
  )
}

/**
 * A constant below its use works here, because the page reads it only when it renders, after the
 * module has been evaluated.
 */
const CommunityRow = recordRow(function CommunityRow({ community }: { community: StaffCommunityRow }) {
  const { t, lang } = useStaffI18n()
  // The separate iconUrl and iconArt are joined below into the one icon object that CommunityIcon
  // takes.
  const { id, name, slug, owner, iconUrl, iconArt, memberCount, createdAt } = community
  // The whole row is a single link, so nothing inside it should be a link or button of its own. A
  // community without an owner shows MISSING in place of the @ name.
  return (
    <Link to={path`/staff/communities/${id}`} className="staff-sheet-row" data-testid="staff-community-row">
      <span className="staff-directory-name">
        <CommunityIcon community={{ id, name, icon: { src: iconUrl, art: iconArt } }} size={32} radius={10} />
        <span className="staff-directory-lines">
          <span className="qv-t-sm qv-truncate">{name}</span>
          <span className="qv-t-caption qv-c-3 qv-truncate">
            /{slug} · {owner ? `@${owner.username}` : MISSING}
          </span>
        </span>
      </span>
      <CommunityFlags community={community} />
      <span className="staff-directory-end qv-t-caption qv-c-3">
        {t('communities.members', { value: formatStaffNumber(memberCount, lang) })}
      </span>
      <span className="staff-directory-end qv-t-caption qv-c-3">
        <RelativeTime date={createdAt} />
      </span>
    </Link>
  )
}, 'tr')
