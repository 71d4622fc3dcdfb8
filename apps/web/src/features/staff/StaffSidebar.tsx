/*
 * Draws the staff navigation: the sections open to the user's role, in their groups, with the
 * number of waiting items beside some of them. Role and two-step sign-in come from the gateway
 * store, the numbers from the staff overview, and the current section from the address. Without a
 * role nothing is drawn. Without two-step sign-in the links remain but carry no numbers.
 */
import { Count, Icon, joinClassNames } from '@kelva/ui'
import '@kelva/ui/components/NavRow/NavRow.css'
import type { StaffOverview } from '@kelva/contract/staff/overview'
import { useId } from 'react'
import { Link, useLocation } from 'react-router'
import { useGatewayStore } from '../../core/realtime/store'
import { showEntry } from '../../shell/parts/showEntry'
import { SidebarUserPanel } from '../../shell/SidebarUserPanel'
import { StaffRoleBadge, useStaffI18n } from './kit'
import { useStaffOverview } from './overview/api'
import { STAFF_SECTION_GROUPS, type StaffSection, sectionFromPath, staffSectionsFor } from './sections'
import './staff.css'

/** The number of open items in each section. */
const WAITING: Readonly<Record<string, keyof StaffOverview['live']>> = {
  reports: 'openReports',
  feedback: 'newFeedback',
  approvals: 'pendingApprovals',
  contact: 'newContact',
  privacy: 'overduePrivacyRequests',
}

/** The navigation of the back-office, instead of the home sidebar. */
export function StaffSidebar() {
  const { t } = useStaffI18n()
  const { pathname } = useLocation()
  const role = useGatewayStore((state) => state.me?.staffRole ?? null)
  const isProtected = useGatewayStore((state) => state.me?.twoFactorEnabled ?? false)
  // The flag from the account is handed on because the staff pages load nothing before two-step
  // sign-in is on.
  const { data } = useStaffOverview(undefined, isProtected)
  // Stands below the hooks, which React needs to run in the same order on every render, also when
  // the role appears or goes away.
  if (!role) return null

  // Checked again here, so numbers that are already at hand disappear when two-step sign-in is
  // turned off.
  const live = isProtected ? data?.live : undefined
  const current = sectionFromPath(pathname)
  const open = staffSectionsFor(role)
  return (
    <aside className="qv-panel shell-sidebar" aria-label={t('nav.label')}>
      <div className="staff-nav-head">
        <span className="qv-t-label qv-truncate">{t('title')}</span>
        <StaffRoleBadge role={role} />
      </div>
      <nav className="staff-nav" aria-label={t('nav.label')}>
        {STAFF_SECTION_GROUPS.map((group) => {
          // A group in which the role may open nothing gives `false`, which React skips, so no
          // caption is left without links.
          const sections = open.filter((section) => section.group === group)
          return sections.length > 0 && <NavGroup key={group} {...{ group, sections, current, live }} />
        })}
        <p className="staff-nav-note qv-t-caption qv-c-3">
          <Icon name="shield" size={14} />
          {t('nav.audited')}
        </p>
      </nav>
      <SidebarUserPanel />
    </aside>
  )
}

interface NavGroupProps {
  group: string
  sections: StaffSection[]
  current: string
  /**
   * Undefined until the overview has loaded, and without two-step sign-in. The links then show no
   * numbers.
   */
  live: StaffOverview['live'] | undefined
}

function NavGroup({ group, sections, current, live }: NavGroupProps) {
  const { t } = useStaffI18n()
  // The caption is hidden from screen readers as text but still names the group, since
  // aria-labelledby may point to hidden elements. It is not read twice that way.
  const labelId = useId()
  return (
    <div role="group" aria-labelledby={labelId} className="staff-nav-group">
      <span id={labelId} aria-hidden="true" className="qv-t-caption qv-c-3">
        {t(`nav.groups.${group}`)}
      </span>
      {sections.map(({ id, path, icon }) => {
        // Decides the highlight, `aria-current` and the `showEntry` ref together. Sections are
        // compared by id and not by path, since the path may be empty, in which case the link goes
        // to /staff itself.
        const isCurrent = id === current
        // Undefined for sections that WAITING does not list and while `live` is missing. Three
        // pending approvals show a 3. A count of 0 shows nothing, and it passes through Boolean
        // below because React would print a bare 0.
        const waiting = WAITING[id] && live?.[WAITING[id]]
        return (
          <Link
            key={id}
            ref={isCurrent ? showEntry : undefined}
            to={path ? `/staff/${path}` : '/staff'}
            aria-current={isCurrent ? 'page' : undefined}
            className={joinClassNames('qv-navrow', isCurrent && 'is-active')}
          >
            <Icon name={icon} size={16} />
            <span className="qv-truncate">{t(`sections.${id}`)}</span>
            {Boolean(waiting) && (
              <span className="qv-navrow-meta">
                <Count label={t('nav.count', { value: waiting })}>{waiting}</Count>
              </span>
            )}
          </Link>
        )
      })}
    </div>
  )
}
