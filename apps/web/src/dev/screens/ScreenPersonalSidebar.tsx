/*
 * Draws the sidebar of the personal pages: a search field, the page links, the direct
 * conversations and the viewer's dock. The caller picks the marked page and conversation by props,
 * and no state is kept here. Each conversation becomes a ScreenDmRow, which looks its people up by
 * identifier and can also be rendered alone, as the sidebar test does.
 */
import {
  Avatar,
  Count,
  Icon,
  type IconName,
  Input,
  joinClassNames,
  Keycap,
  NavRow,
  UserDock,
  useUiText,
} from '@kelva/ui'
import { activityText } from '@kelva/ui/activity'
import '@kelva/ui/components/MemberList/MemberRow.css'
import '@kelva/ui/components/Panel/Panel.css'
import type { CSSProperties } from 'react'
import { SAMPLE_ME, samplePeople, samplePerson } from '../sample/people'
import { SAMPLE_DMS, type SampleDm } from './fixtures'
import './sidebars.css'

type PersonalPage = 'home' | 'friends' | 'messages' | 'events' | 'saved'

/**
 * A page without a fourth entry passes an undefined count to its row. The first entry is both the
 * React key and the value compared with the active page.
 */
const PAGES: readonly [page: PersonalPage, icon: IconName, label: string, count?: number][] = [
  ['home', 'home', 'Ana Sayfa'],
  ['friends', 'friends', 'Arkadaşlar', 2],
  ['messages', 'messages', 'Mesajlar'],
  ['events', 'calendar', 'Etkinlikler'],
  ['saved', 'save', 'Kaydedilenler'],
]

/**
 * Serves as placeholder and as accessible name, so that the two stay equal.
 */
const FIND = 'Kişi veya sohbet bul'

interface ScreenPersonalSidebarProps {
  active?: PersonalPage
  /** The open direct conversation. */
  activeDm?: string
}

/**
 * The two marks are independent: giving activeDm alone still leaves the home page marked, because
 * active falls back to 'home'.
 */
export function ScreenPersonalSidebar({ active = 'home', activeDm }: ScreenPersonalSidebarProps) {
  return (
    <aside className="qv-panel screen-sidebar" aria-label="Kişisel gezinme">
      <div className="screen-sidebar-nav">
        <Input
          size="sm"
          icon="search"
          placeholder={FIND}
          aria-label={FIND}
          trailing={<Keycap keys={['Ctrl', 'K']} />}
        />
      </div>
      <nav className="screen-sidebar-nav">
        {PAGES.map(([page, icon, label, count]) => (
          <NavRow key={page} icon={icon} label={label} count={count} active={page === active} />
        ))}
      </nav>
      <div className="screen-sidebar-head qv-t-micro" lang="tr">
        Direkt Mesajlar
        <Icon name="plus" size={16} />
      </div>
      <div className="screen-sidebar-list">
        {SAMPLE_DMS.map((dm) => (
          <ScreenDmRow key={dm.id} dm={dm} selected={dm.id === activeDm} />
        ))}
      </div>
      <div className="screen-sidebar-dock">
        <UserDock person={SAMPLE_ME} />
      </div>
    </aside>
  )
}

/** A conversation with one person, or with a group of at least two. */
export function ScreenDmRow({ dm, selected }: { dm: SampleDm; selected: boolean }) {
  const text = useUiText()
  // The activity is split off because it feeds the line of text, while the rest of the person goes
  // to the avatar.
  const { activity, ...person } = samplePerson(dm.id)
  // Without a group both names are undefined, and the single avatar is drawn. A group of tiko,
  // ferin and obel shows the first two; a group of one also falls back to the single avatar. The
  // member line is a fixed text for any group, whatever its length.
  const [first, second] = samplePeople(dm.group ?? [])
  return (
    <div
      className={joinClassNames('qv-member', selected && 'is-selected')}
      style={{ '--qv-role': 'var(--text-secondary)' } as CSSProperties}
    >
      {first && second ? (
        <span className="screen-dm-pair">
          <Avatar person={first} size={22} decorative />
          <Avatar person={second} size={22} decorative />
        </span>
      ) : (
        <Avatar person={person} size={32} status={person.status} decorative />
      )}
      <div className="qv-member-text">
        <div className={joinClassNames('qv-member-name', Boolean(dm.unread) && 'screen-dm-unread')}>{dm.name}</div>
        <div className="qv-t-caption qv-c-3 qv-truncate">
          {dm.group ? '4 üye' : activity ? activityText(text, activity) : 'Çevrimdışı'}
        </div>
      </div>
      {dm.unread && <Count>{dm.unread}</Count>}
    </div>
  )
}
