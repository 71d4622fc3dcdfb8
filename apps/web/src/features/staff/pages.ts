/** The pages of the console by their path below `/staff`. Each is loaded separately. */
import type { ComponentType } from 'react'
import { type LazyPage, lazyRoute } from '../../core/routes/routes'

/** Their texts are already loaded with the console. */
const page = (load: () => Promise<ComponentType>) => lazyRoute(load, [])

/** The first part names the section, whose permission is needed. Pages read the rest of the address themselves. */
export const STAFF_PAGES: Readonly<Record<string, LazyPage>> = {
  '': page(() => import('./overview/StaffOverviewPage').then((module) => module.StaffOverviewPage)),
  reports: page(() => import('./reports/StaffReportsPage').then((module) => module.StaffReportsPage)),
  automod: page(() => import('./automod/StaffAutoModPage').then((module) => module.StaffAutoModPage)),
  content: page(() => import('./content/ContentReviewPage').then((module) => module.ContentReviewPage)),
  communities: page(() => import('./communities/StaffCommunitiesPage').then((module) => module.StaffCommunitiesPage)),
  'communities/:communityId': page(() =>
    import('./communities/StaffCommunityPage').then((module) => module.StaffCommunityPage),
  ),
  showcase: page(() => import('./showcase/ShowcaseEditorPage').then((module) => module.ShowcaseEditorPage)),
  cinema: page(() => import('./cinema/CinemaOversightPage').then((module) => module.CinemaOversightPage)),
  users: page(() => import('./users/StaffUsersPage').then((module) => module.StaffUsersPage)),
  'users/:userId': page(() => import('./users/StaffUserPage').then((module) => module.StaffUserPage)),
  privacy: page(() => import('./privacy/PrivacyPage').then((module) => module.PrivacyPage)),
  feedback: page(() => import('./feedback/StaffFeedbackPage').then((module) => module.StaffFeedbackPage)),
  contact: page(() => import('./contact/StaffContactPage').then((module) => module.StaffContactPage)),
  payments: page(() => import('./payments/PaymentsPage').then((module) => module.PaymentsPage)),
  economy: page(() => import('./economy/StaffEconomyPage').then((module) => module.StaffEconomyPage)),
  market: page(() => import('./market/StaffMarketPage').then((module) => module.StaffMarketPage)),
  arena: page(() => import('./arena/StaffArenaPage').then((module) => module.StaffArenaPage)),
  settings: page(() => import('./settings/PlatformSettingsPage').then((module) => module.PlatformSettingsPage)),
  integrations: page(() => import('./integrations/IntegrationsPage').then((module) => module.IntegrationsPage)),
  emails: page(() => import('./emails/EmailTemplatesPage').then((module) => module.EmailTemplatesPage)),
  announcements: page(() => import('./announcements/AnnouncementsPage').then((module) => module.AnnouncementsPage)),
  health: page(() => import('./health/SystemHealthPage').then((module) => module.SystemHealthPage)),
  releases: page(() => import('./releases/DesktopReleasesPage').then((module) => module.DesktopReleasesPage)),
  team: page(() => import('./team/StaffTeamPage').then((module) => module.StaffTeamPage)),
  approvals: page(() => import('./approvals/ApprovalsPage').then((module) => module.ApprovalsPage)),
  audit: page(() => import('./audit/StaffAuditPage').then((module) => module.StaffAuditPage)),
}
