/** The common frame of settings pages: their sections in groups, beside the open one or, on phones, before it. */
import { Icon, IconButton, joinClassNames } from '@kelva/ui'
import '@kelva/ui/components/NavRow/NavRow.css'
import '@kelva/ui/components/Panel/Panel.css'
import { type MouseEvent, type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { Link, Navigate, useLocation, useNavigate, useParams } from 'react-router'
import { useRoomBreakpoint } from '../../core/frame/layoutState'
import { blockIfDirty } from '../parts/unsaved'
import './settingsFrame.css'

export interface SettingsNavSection {
  id: string
  title: string
  /** Its column is broader. */
  wide?: boolean
  danger?: boolean
}

export interface SettingsNavGroup {
  id: string
  title: string
  /** Beside a section, a line replaces the title. */
  ruled?: boolean
  sections: readonly SettingsNavSection[]
  /** A last row that is no section. */
  more?: ReactNode
}

export interface SettingsFrameProps {
  /** The address of the page; those of its sections are below it. */
  path: string
  /** Groups without a row are left out. There is at least one section, and the first is the one to fall back on. */
  groups: readonly SettingsNavGroup[]
  texts: {
    /** The name of the list of sections. */
    nav: string
    /** Names the page, and heads the list where it is a screen of its own. */
    list: string
    back: string
    close: string
  }
  /** If the address names no existing section, the first one is shown, and the address changes unless this is set. */
  keepsAddress?: boolean
  /** Shown above the list of phones. */
  head?: ReactNode
  onClose: () => void
  /** Renders the open section. */
  children: (id: string) => ReactNode
}

/** Covers the window with a page of settings: on wide layouts one section beside the list of all, on phones either. */
export function SettingsFrame(props: SettingsFrameProps) {
  const isPhone = useRoomBreakpoint() === 'mobile'
  const { section: wanted } = useParams()
  const { state } = useLocation()
  const sections = props.groups.flatMap((group) => group.sections)
  const isList = isPhone && !wanted
  const standIn = props.keepsAddress && !isList ? sections[0] : undefined
  const current = sections.find(({ id }) => id === wanted) ?? standIn
  // Decided out here: a section that guards unsaved edits must be gone before the page redirects.
  if (!current && !isList) return <Navigate to={`${props.path}/${sections[0]!.id}`} replace state={state} />
  return <Screens {...props} isPhone={isPhone} current={current} />
}

function Screens({
  isPhone,
  current,
  ...props
}: SettingsFrameProps & { isPhone: boolean; current: SettingsNavSection | undefined }) {
  const page = useRef<HTMLDivElement>(null)
  useOwnFocus(page, isPhone ? (current?.id ?? 'list') : 'wide')
  return (
    <div ref={page} role="group" aria-label={props.texts.list} className="qv-app qv-root settings">
      {current ? <SectionPage {...props} isPhone={isPhone} current={current} /> : <PhoneList {...props} />}
    </div>
  )
}

/** After opening by keyboard, the focus begins in the page, at the element that tells where one is. */
function useOwnFocus(page: RefObject<HTMLElement | null>, screen: string) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each screen of the page takes the focus when it comes.
  useEffect(() => {
    if (page.current?.contains(document.activeElement)) return
    page.current?.querySelector<HTMLElement>('[aria-current="page"], h1, button')?.focus({ preventScroll: true })
  }, [screen])
}

/**
 * One section, on wide layouts beside the list of all. The section keeps its place in the tree in both: turning a phone
 * or enlarging the page must not empty its fields or close its dialogs.
 */
function SectionPage({
  isPhone,
  current,
  path,
  groups,
  texts,
  onClose,
  children,
}: SettingsFrameProps & { isPhone: boolean; current: SettingsNavSection }) {
  const { id, title, wide } = current
  return (
    <>
      {isPhone && <PhoneSectionBar title={title} path={path} back={texts.back} />}
      <div className={isPhone ? 'settings-phone' : 'qv-app-body settings-body'}>
        {!isPhone && <SectionNav label={texts.nav} path={path} groups={groups} current={id} />}
        <main className={isPhone ? 'settings-phone' : 'qv-panel qv-panel--content qv-main'}>
          <div key={id} className="settings-scroll">
            <div className={joinClassNames('settings-column', wide && 'is-wide')}>
              {!isPhone && <h1 className="qv-t-h1 settings-title">{title}</h1>}
              {children(id)}
            </div>
            {!isPhone && (
              <div className="settings-close">
                <IconButton icon="close" size="lg" round label={texts.close} onClick={onClose} />
                <span aria-hidden="true">ESC</span>
              </div>
            )}
          </div>
        </main>
      </div>
    </>
  )
}

type SectionNavProps = Pick<SettingsFrameProps, 'path' | 'groups'> & { label: string; current: string }

function SectionNav({ label, path, groups, current }: SectionNavProps) {
  const { state } = useLocation()
  const nav = useRef<HTMLElement>(null)
  // In a low or enlarged window the list is longer than its place.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each section has another row.
  useEffect(() => {
    nav.current?.querySelector('[aria-current="page"]')?.scrollIntoView({ block: 'nearest' })
  }, [current])
  const stayIfDirty = (event: MouseEvent, id: string) => {
    if (id !== current && blockIfDirty()) event.preventDefault()
  }
  return (
    <nav ref={nav} className="qv-panel settings-nav" aria-label={label}>
      <SectionGroups
        groups={groups}
        titleOf={({ title, ruled }) =>
          ruled ? <hr className="settings-rule" /> : <div className="qv-t-micro settings-group-title">{title}</div>
        }
        row={({ id, title, danger }) => (
          <Link
            to={`${path}/${id}`}
            replace
            state={state}
            className={joinClassNames('qv-navrow', id === current && 'is-active', danger && 'is-danger')}
            aria-current={id === current ? 'page' : undefined}
            onClick={(event) => stayIfDirty(event, id)}
          >
            <span className="qv-truncate">{title}</span>
            {danger && <Icon name="delete" size={16} />}
          </Link>
        )}
      />
    </nav>
  )
}

function PhoneSectionBar({ title, path, back }: { title: string; path: string; back: string }) {
  const { state } = useLocation()
  const navigate = useNavigate()
  const goBack = () => {
    if (blockIfDirty()) return
    if (state?.fromList) navigate(-1)
    else navigate(path, { replace: true, state })
  }
  return <PhoneBar title={title} back={back} onBack={goBack} />
}

function PhoneList({ path, groups, texts, head, onClose }: SettingsFrameProps) {
  const { state } = useLocation()
  return (
    <>
      <PhoneBar title={texts.list} back={texts.close} onBack={onClose} />
      <main className="settings-scroll">
        {head}
        <nav aria-label={texts.nav}>
          <SectionGroups
            groups={groups}
            titleOf={({ title }) => <h2 className="qv-t-micro settings-group-title">{title}</h2>}
            row={({ id, title, danger }) => (
              <Link
                to={`${path}/${id}`}
                state={{ ...state, fromList: true }}
                className={joinClassNames('qv-navrow', danger && 'is-danger')}
              >
                <span className="qv-truncate">{title}</span>
                <Icon name={danger ? 'delete' : 'chevron-right'} size={18} />
              </Link>
            )}
          />
        </nav>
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

interface SectionGroupsProps {
  groups: readonly SettingsNavGroup[]
  /** On phones the list is the page, and its groups have headings. */
  titleOf: (group: SettingsNavGroup) => ReactNode
  row: (section: SettingsNavSection) => ReactNode
}

function SectionGroups({ groups, titleOf, row }: SectionGroupsProps) {
  return groups
    .filter(({ sections, more }) => sections.length > 0 || more)
    .map((group) => (
      <div key={group.id} className="settings-group">
        {titleOf(group)}
        <ul aria-label={group.title}>
          {group.sections.map((section) => (
            <li key={section.id}>{row(section)}</li>
          ))}
          {group.more && <li>{group.more}</li>}
        </ul>
      </div>
    ))
}
