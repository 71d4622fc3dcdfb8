import { Avatar, BREAKPOINTS, ConfirmDialog, Icon, IconButton } from '@kelva/ui'
import '@kelva/ui/components/NavRow/NavRow.css'
import '@kelva/ui/components/Panel/Panel.css'
import { useMediaQuery } from '@kelva/ui/mediaQuery'
import { type MouseEvent, Suspense, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, Navigate, useLocation, useNavigate, useParams } from 'react-router'
import { useSessionStore } from '../../core/account/session'
import {
  SETTINGS_GROUPS,
  type SettingsGroupId,
  type SettingsSectionId,
  settingsSectionTitleKey,
  visibleSettingsSections,
} from '../../core/account/settingsSections'
import { signOut } from '../../core/account/signOut'
import { usePerson } from '../../core/people/usePerson'
import { useGatewayStore } from '../../core/realtime/store'
import type { User } from '../../core/records'
import { blockIfDirty, SettingsRowsSkeleton, useLeaveGuard } from '../../shell/settingsKit'
import { SETTINGS_SCREENS } from './sections'
import { useCloseSettings } from './useCloseSettings'
import './settings.css'

/** The user's settings: on wide layouts one section beside the list of all, on phones the list or one section. */
export function SettingsPage() {
  const isPhone = usePhoneWidth()
  const { section: wanted } = useParams()
  const [sections] = useState(visibleSettingsSections)
  const [isLeaving, setIsLeaving] = useState(false)
  const page = useRef<HTMLDivElement>(null)
  const close = useCloseSettings()
  useLeaveGuard()

  const current = sections.find(({ id }) => id === wanted)?.id
  const screen = isPhone ? (current ?? (!wanted && 'list')) : current && 'wide'
  useOwnFocus(page, screen)
  if (!screen) return <Navigate to="/settings/account" replace />

  const askToSignOut = () => setIsLeaving(true)
  return (
    <div ref={page} className="qv-app qv-root settings">
      {current ? (
        <SectionPage current={current} isPhone={isPhone} onClose={close} onSignOut={askToSignOut} />
      ) : (
        <PhoneList onClose={close} onSignOut={askToSignOut} />
      )}
      <SignOutDialog open={isLeaving} onOpenChange={setIsLeaving} />
    </div>
  )
}

/** Whether there is room for one column only. What is enlarged needs a wider window for two. */
function usePhoneWidth(): boolean {
  const zoom = useGatewayStore((state) => state.settings?.zoom ?? 100)
  return useMediaQuery(`(max-width: ${(BREAKPOINTS.mobile * Math.max(zoom, 100)) / 100}px)`)
}

/** Whoever comes by keyboard starts in the page, at what tells where they are. */
function useOwnFocus(page: React.RefObject<HTMLElement | null>, screen: unknown) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each screen of the page takes the focus when it comes.
  useEffect(() => {
    if (page.current?.contains(document.activeElement)) return
    page.current?.querySelector<HTMLElement>('[aria-current="page"], h1, button')?.focus({ preventScroll: true })
  }, [screen])
}

interface WaysOut {
  onClose: () => void
  onSignOut: () => void
}

interface SectionPageProps extends WaysOut {
  current: SettingsSectionId
  isPhone: boolean
}

/**
 * One section, on wide layouts beside the list of all. The section keeps its place in the tree in both: turning a phone
 * or enlarging the page must not empty its fields or close its dialogs.
 */
function SectionPage({ current, isPhone, onClose, onSignOut }: SectionPageProps) {
  const { t } = useTranslation('settings')
  const title = t(settingsSectionTitleKey(current))
  return (
    <>
      {isPhone && <PhoneSectionBar title={title} />}
      <div className={isPhone ? 'settings-phone' : 'qv-app-body settings-body'}>
        {!isPhone && <SectionNav current={current} onSignOut={onSignOut} />}
        <main className={isPhone ? 'settings-phone' : 'qv-panel qv-panel--content qv-main'}>
          <div key={current} className="settings-scroll">
            <div className="settings-column">
              {!isPhone && <h1 className="qv-t-h1 settings-title">{title}</h1>}
              <Section id={current} />
            </div>
            {!isPhone && (
              <div className="settings-close">
                <IconButton icon="close" size="lg" round label={t('close')} onClick={onClose} />
                <span aria-hidden="true">ESC</span>
              </div>
            )}
          </div>
        </main>
      </div>
    </>
  )
}

function SectionNav({ current, onSignOut }: { current: SettingsSectionId; onSignOut: () => void }) {
  const { t } = useTranslation('settings')
  const { state } = useLocation()
  const stayIfDirty = (event: MouseEvent, id: SettingsSectionId) => {
    if (id !== current && blockIfDirty()) event.preventDefault()
  }
  return (
    <nav className="qv-panel settings-nav" aria-label={t('title')}>
      <SectionGroups
        titles="div"
        onSignOut={onSignOut}
        row={(id, title) => (
          <Link
            to={`/settings/${id}`}
            replace
            state={state}
            className={`qv-navrow ${id === current ? 'is-active' : ''}`}
            aria-current={id === current ? 'page' : undefined}
            onClick={(event) => stayIfDirty(event, id)}
          >
            <span className="qv-truncate">{title}</span>
          </Link>
        )}
      />
    </nav>
  )
}

function PhoneSectionBar({ title }: { title: string }) {
  const { t } = useTranslation('settings')
  const { state } = useLocation()
  const navigate = useNavigate()
  const goBack = () => {
    if (blockIfDirty()) return
    if (state?.fromList) navigate(-1)
    else navigate('/settings', { replace: true })
  }
  return <PhoneBar title={title} back={t('mobile.back')} onBack={goBack} />
}

function PhoneList({ onClose, onSignOut }: WaysOut) {
  const { t } = useTranslation('settings')
  const me = useSessionStore((session) => session.me)
  return (
    <>
      <PhoneBar title={t('mobile.title')} back={t('close')} onBack={onClose} />
      <main className="settings-scroll">
        {me && <OwnRow me={me} />}
        <SectionGroups
          titles="h2"
          onSignOut={onSignOut}
          row={(id, title) => (
            <Link to={`/settings/${id}`} state={{ fromList: true }} className="qv-navrow">
              <span className="qv-truncate">{title}</span>
              <Icon name="chevron-right" size={18} />
            </Link>
          )}
        />
      </main>
    </>
  )
}

function PhoneBar({ title, back, onBack }: { title: string; back: string; onBack: () => void }) {
  return (
    <header className="settings-bar">
      <IconButton icon="back" label={back} onClick={onBack} />
      <h1 className="qv-truncate">{title}</h1>
    </header>
  )
}

function OwnRow({ me }: { me: User }) {
  const person = usePerson(me)
  return (
    <Link to="/settings/profiles" state={{ fromList: true }} className="settings-me">
      <Avatar person={person} size={48} status={person.status} decorative />
      <span className="settings-me-names">
        <span className="qv-t-h3 qv-truncate">{me.displayName}</span>
        <span className="qv-t-sm qv-c-3 qv-truncate">@{me.username}</span>
      </span>
      <Icon name="chevron-right" size={18} />
    </Link>
  )
}

interface SectionGroupsProps {
  /** On phones the list is the page, and its groups have headings. */
  titles: 'h2' | 'div'
  row: (id: SettingsSectionId, title: string) => React.ReactNode
  onSignOut: () => void
}

/** Every section under the name of its group; signing out is the last entry. */
function SectionGroups({ titles: Title, row, onSignOut }: SectionGroupsProps) {
  const { t } = useTranslation('settings')
  const [sections] = useState(visibleSettingsSections)
  const inGroup = (group: SettingsGroupId) => sections.filter((section) => section.group === group)
  return SETTINGS_GROUPS.filter((group) => group === 'other' || inGroup(group).length > 0).map((group) => (
    <div key={group} className="settings-group">
      <Title id={`settings-group-${group}`} className="qv-t-micro settings-group-title">
        {t(`groups.${group}`)}
      </Title>
      <ul aria-labelledby={`settings-group-${group}`}>
        {inGroup(group).map(({ id }) => (
          <li key={id}>{row(id, t(settingsSectionTitleKey(id)))}</li>
        ))}
        {group === 'other' && (
          <li>
            <button type="button" className="qv-navrow settings-sign-out" onClick={onSignOut}>
              <span className="qv-truncate">{t('logout.label')}</span>
              <Icon name="logout" size={18} />
            </button>
          </li>
        )}
      </ul>
    </div>
  ))
}

function Section({ id }: { id: SettingsSectionId }) {
  const Screen = SETTINGS_SCREENS[id]
  return (
    <Suspense fallback={<SettingsRowsSkeleton />}>
      <Screen />
    </Suspense>
  )
}

function SignOutDialog({ open, onOpenChange }: { open: boolean; onOpenChange: (open: boolean) => void }) {
  const { t } = useTranslation('settings')
  return (
    <ConfirmDialog
      open={open}
      onOpenChange={onOpenChange}
      title={t('logout.title')}
      description={t('logout.body')}
      confirmLabel={t('logout.confirm')}
      destructive
      onConfirm={signOut}
    />
  )
}
