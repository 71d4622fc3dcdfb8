import type { StaffRole } from '@kelva/contract/staff/roles'
import { EmptyState, Topbar, useBreakpoint } from '@kelva/ui'
import { isCompactBreakpoint } from '@kelva/ui/breakpoints'
import { useQueryClient } from '@tanstack/react-query'
import { Suspense, useEffect, useRef } from 'react'
import { Link, Navigate, Route, Routes, useLocation } from 'react-router'
import { useGatewayStore } from '../../core/realtime/store'
import { NavMenuButton } from '../../shell/MobileNavButtons'
import { ShellNotFound } from '../../shell/ShellNotFound'
import { SettingsSkeleton } from '../../shell/settingsKit'
import {
  LastingDialogs,
  STAFF_TITLE_ID,
  StaffRoleBadge,
  StaffSectionHeader,
  SudoProvider,
  staffQueryKeys,
  useStaffI18n,
} from './kit'
import { STAFF_PAGES } from './pages'
import { mayOpen, sectionFromPath, staffSections } from './sections'
import { useScrollPlaces } from './useScrollPlaces'
import './staff.css'

/** The back-office of the platform. For everybody else, its addresses look like missing pages. */
export function StaffPage() {
  const role = useGatewayStore((state) => state.me?.staffRole ?? null)
  const isProtected = useGatewayStore((state) => state.me?.twoFactorEnabled ?? false)
  useAnswersForRole(role)
  if (!role) return <ShellNotFound />
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-labelledby={STAFF_TITLE_ID}>
      {isProtected ? <StaffLayout role={role} /> : <StaffTwoFactorGate role={role} />}
    </main>
  )
}

/** The server's answers depend on the role. A new role reads them again at once. */
function useAnswersForRole(role: StaffRole | null) {
  const queryClient = useQueryClient()
  const answered = useRef(role)
  useEffect(() => {
    if (answered.current === role) return
    answered.current = role
    void queryClient.invalidateQueries({ queryKey: staffQueryKeys.all })
  }, [role, queryClient])
}

/** Nothing of the console is loaded before the account has two-step sign-in. */
function StaffTwoFactorGate({ role }: { role: StaffRole }) {
  const { t } = useStaffI18n()
  return (
    <>
      <ConsoleBar role={role} />
      <div className="staff-content">
        <StaffSectionHeader title={t('title')} actions={<StaffRoleBadge role={role} />} />
        <EmptyState
          kind="no-permission"
          size={120}
          title={t('gate.title')}
          description={t('gate.description')}
          action={
            <Link to="/settings/account#us-account-two-step" className="qv-btn qv-btn--primary">
              {t('gate.action')}
            </Link>
          }
        />
      </div>
    </>
  )
}

/** Where the console's navigation is hidden, this bar leads to it. */
function ConsoleBar({ role }: { role: StaffRole }) {
  const { t } = useStaffI18n()
  const { pathname } = useLocation()
  const breakpoint = useBreakpoint()
  if (!isCompactBreakpoint(breakpoint)) return null
  const sectionName = t(`sections.${sectionFromPath(pathname)}`)
  const isPhone = breakpoint === 'mobile'
  return (
    <Topbar
      icon="admin"
      // On phones a bar has no room for a description.
      title={isPhone ? <BarTitle section={sectionName} /> : t('title')}
      description={sectionName}
      actions={
        <>
          <StaffRoleBadge role={role} />
          {isPhone && <NavMenuButton />}
        </>
      }
    />
  )
}

function StaffLayout({ role }: { role: StaffRole }) {
  const { pathname } = useLocation()
  const current = sectionFromPath(pathname)
  const scrolling = useScrollPlaces()
  return (
    <>
      <ConsoleBar role={role} />
      {/* Gets the focus when a dialog closes and the element that opened it is gone. */}
      <div {...scrolling} className="staff-content" data-section={current} tabIndex={-1}>
        <Routes>
          {Object.entries(STAFF_PAGES).map(([path, Page]) => {
            const element = <StaffScreen key={path} role={role} path={path} Page={Page} />
            return path ? (
              <Route key={path} path={path} element={element} />
            ) : (
              <Route key={path} index element={<LegacyReportLink>{element}</LegacyReportLink>} />
            )
          })}
          <Route path="*" element={<Navigate to="/staff" replace />} />
        </Routes>
      </div>
    </>
  )
}

function BarTitle({ section }: { section: string }) {
  const { t } = useStaffI18n()
  return (
    <>
      {t('title')}
      <span className="staff-bar-section qv-t-caption qv-c-3">{section}</span>
    </>
  )
}

interface StaffScreenProps {
  role: StaffRole
  path: string
  Page: (typeof STAFF_PAGES)[string]
}

/** A page, if the role may open its section. The key resets its state, so nothing is left for the next person. */
function StaffScreen({ role, path, Page }: StaffScreenProps) {
  const { pathname } = useLocation()
  const section = staffSections.find((one) => one.path === path.split('/')[0])
  if (!section || !mayOpen(role, section)) return <StaffNoAccess />
  return (
    <SudoProvider key={pathname}>
      <LastingDialogs>
        <Suspense fallback={<SettingsSkeleton rows={6} />}>
          <Page />
        </Suspense>
      </LastingDialogs>
    </SudoProvider>
  )
}

/** Earlier links to reports have the overview's address. */
function LegacyReportLink({ children }: { children: React.ReactNode }) {
  const { search } = useLocation()
  const params = new URLSearchParams(search)
  if (params.has('report') || params.has('scope')) return <Navigate to={`/staff/reports${search}`} replace />
  return children
}

function StaffNoAccess() {
  const { t } = useStaffI18n()
  return (
    <EmptyState
      kind="no-permission"
      size={110}
      headingLevel={2}
      title={<span id={STAFF_TITLE_ID}>{t('noAccess.title')}</span>}
      description={t('noAccess.description')}
    />
  )
}
