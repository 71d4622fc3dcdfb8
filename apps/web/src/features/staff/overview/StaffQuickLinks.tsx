/*
 * Draws shortcuts to a few staff sections, filtered by the permissions of the viewer's current
 * role.
 */
import { Icon, type IconName } from '@kelva/ui'
import '@kelva/ui/components/Button/Button.css'
import { hasStaffPermission, type StaffPermission } from '@kelva/contract/staff/roles'
import { Link } from 'react-router'
import { useStaffI18n } from '../kit'
import { useStaffRole } from './useStaffRole'

/**
 * The id is also the translation key below overview.quick. The permission should match what the
 * target section asks for, or the link leads to a page that the role can't use.
 */
const LINKS: readonly { id: string; to: string; icon: IconName; permission: StaffPermission }[] = [
  { id: 'announce', to: '/staff/announcements', icon: 'announcement', permission: 'announcements.send' },
  { id: 'banner', to: '/staff/settings', icon: 'warning', permission: 'settings.view' },
  { id: 'reports', to: '/staff/reports', icon: 'report', permission: 'reports.view' },
]

/** Quick links for urgent cases. */
export function StaffQuickLinks() {
  const { t } = useStaffI18n()
  const role = useStaffRole()
  const links = LINKS.filter(({ permission }) => hasStaffPermission(role, permission))
  // Without this, a role with no links would get an empty navigation landmark.
  if (links.length === 0) return null
  return (
    <nav className="staff-quick" aria-label={t('overview.quick.label')}>
      {links.map(({ id, to, icon }) => (
        <Link key={id} to={to} className="qv-btn qv-btn--secondary qv-btn--sm">
          <Icon name={icon} size={16} />
          {t(`overview.quick.${id}`)}
        </Link>
      ))}
    </nav>
  )
}
