/*
 * Builds the three lists at the bottom of the overview: top communities, newest users and recent
 * audit entries. Each exported component maps its entries to keyed list items and passes them to
 * StaffListPanel, which adds the title, the link to the full section and the text for an empty
 * list. Entries are drawn in the order received, with no sorting or cutting here.
 */
import type { StaffOverview } from '@kelva/contract/staff/overview'
import { Badge, CommunityIcon } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { path } from '../../../core/server/api'
import { RelativeTime } from '../../../shell/parts/dates'
import { formatStaffNumber, StaffPanel, StaffPersonChip, UserStateBadge, useStaffI18n } from '../kit'
import { StaffPanelLink } from './StaffPanelLink'
import '../kit/staffLists.css'

const ICON_SIZE = 28
const ICON_RADIUS = 8

/**
 * The overview may hold null for these lists. NonNullable makes the caller check for that first;
 * an empty array is still allowed and leads to the empty text.
 */
type Lists = { [Key in 'topCommunities' | 'newestUsers' | 'recentAudit']: NonNullable<StaffOverview[Key]> }

interface StaffListPanelProps {
  title: string
  /** The section with the whole list. */
  to: string
  /**
   * Takes the place of the list when there are no rows.
   */
  empty: string
  /**
   * Each must be a keyed li element, because the rows go straight into the ol or ul.
   */
  rows: ReactNode[]
  isRanked?: boolean
}

function StaffListPanel({ title, to, empty, rows, isRanked = false }: StaffListPanelProps) {
  const { t } = useStaffI18n()
  // An ordered list tells assistive technology that the position carries meaning, which holds for
  // a ranking but not for the other two lists.
  const List = isRanked ? 'ol' : 'ul'
  return (
    <StaffPanel title={title} actions={<StaffPanelLink to={to}>{t('overview.lists.all')}</StaffPanelLink>}>
      {rows.length > 0 ? <List className="staff-rows">{rows}</List> : <p className="qv-t-sm qv-c-3">{empty}</p>}
    </StaffPanel>
  )
}

/**
 * The days appear in the title alone and filter nothing, so they must be the range that the
 * communities were counted for.
 */
export function StaffTopCommunities({ communities, days }: { communities: Lists['topCommunities']; days: number }) {
  const { t, lang } = useStaffI18n()
  // The raw count lets the translation choose the plural form, while value is the text to show:
  // 1234 is passed as count 1234 and, in Turkish, as value "1.234".
  const counted = (key: string, count: number) =>
    t(`overview.lists.${key}`, { count, value: formatStaffNumber(count, lang) })
  return (
    <StaffListPanel
      isRanked
      title={t('overview.lists.communities', { count: days })}
      to="/staff/communities"
      empty={t('overview.lists.noMessages')}
      rows={communities.map(({ id, name, iconUrl, iconArt, memberCount, messages }) => (
        <li key={id}>
          <Link to={path`/staff/communities/${id}`} className="staff-row">
            <CommunityIcon
              community={{ id, name, icon: { src: iconUrl, art: iconArt } }}
              size={ICON_SIZE}
              radius={ICON_RADIUS}
            />
            <span className="staff-row-text">
              <span className="qv-t-sm qv-truncate">{name}</span>
              <span className="qv-t-caption qv-c-3">{counted('members', memberCount)}</span>
            </span>
            <span className="staff-row-figure qv-t-caption qv-c-3">{counted('messages', messages)}</span>
          </Link>
        </li>
      ))}
    />
  )
}

/**
 * The state badge appears just for accounts that aren't active, so the usual case stays quiet.
 */
export function StaffNewestUsers({ users }: { users: Lists['newestUsers'] }) {
  const { t } = useStaffI18n()
  return (
    <StaffListPanel
      title={t('overview.lists.users')}
      to="/staff/users"
      empty={t('overview.lists.noUsers')}
      rows={users.map(({ user, state, createdAt }) => (
        <li key={user.id}>
          <Link to={path`/staff/users/${user.id}`} className="staff-row">
            <span className="staff-row-text">
              <StaffPersonChip user={user} />
            </span>
            {state !== 'active' && <UserStateBadge state={state} />}
            <span className="staff-row-figure qv-t-caption qv-c-3">
              <RelativeTime date={createdAt} />
            </span>
          </Link>
        </li>
      ))}
    />
  )
}

/**
 * Unlike the other two lists, these rows aren't links. An entry without an actor is credited to
 * the system, and an action without a translation shows its raw key.
 */
export function StaffRecentAudit({ entries }: { entries: Lists['recentAudit'] }) {
  const { t } = useStaffI18n()
  return (
    <StaffListPanel
      title={t('overview.lists.audit')}
      to="/staff/audit"
      empty={t('overview.lists.noAudit')}
      rows={entries.map(({ id, action, targetLabel, actor, createdAt }) => (
        <li key={id} className="staff-row">
          <span className="staff-row-text">
            <span className="qv-t-sm staff-row-wrap">
              <Badge>{t(`audit.actions.${action}`, { defaultValue: action })}</Badge> {targetLabel}
            </span>
            <span className="qv-t-caption qv-c-3">{actor ? `@${actor.username}` : t('common.system')}</span>
          </span>
          <span className="staff-row-figure qv-t-caption qv-c-3">
            <RelativeTime date={createdAt} />
          </span>
        </li>
      ))}
    />
  )
}
