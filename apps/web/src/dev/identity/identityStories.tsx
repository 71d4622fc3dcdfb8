/*
 * Lists the gallery entries for people and generated art. Larger stories live in components of
 * their own, while AvatarStack, PresenceDot and Connections need only fixed data and are drawn in
 * place. The group decides where an entry appears, not this list: Portrait, Emblem and Scene go to
 * Media, and Cover to Brand.
 */
import { AvatarStack, Connections, PresenceDot } from '@kelva/ui'
import { people } from '../sample/people'
import type { GalleryStory } from '../story'
import { ActivityCardStory } from './ActivityCardStory'
import { AvatarStory } from './AvatarStory'
import { EmblemStory, PortraitStory, SceneStory } from './artStories'
import { CoverStory } from './CoverStory'
import { MemberListStory } from './MemberListStory'
import { MemberRowStory } from './MemberRowStory'
import { ProfileCardStory } from './ProfileCardStory'

const { nuve, pirel, tiko, lirya, suvo, zefa, ilvo, umlo, yelo } = people

/**
 * Pairs a status with its Turkish label. The const assertion keeps the statuses as literal types;
 * without it they would widen to plain strings and no longer say which statuses they are.
 */
const STATUSES = [
  ['online', 'Çevrimiçi'],
  ['idle', 'Boşta'],
  ['dnd', 'Rahatsız Etmeyin'],
  ['offline', 'Çevrimdışı'],
  ['streaming', 'Yayında'],
  ['mobile', 'Mobilde çevrimiçi'],
] as const

/** People, what they do, and the generated art that stands for people and places. */
export const IDENTITY_STORIES: readonly GalleryStory[] = [
  { id: 'Avatar', group: 'Identity', title: 'Avatar', render: () => <AvatarStory /> },
  {
    id: 'AvatarStack',
    group: 'Identity',
    title: 'AvatarStack',
    // The first stack shows three people with the default settings. The second has six people and
    // a max of 4, so it covers the case of more people than places.
    render: () => (
      <div className="qv-stage">
        <AvatarStack people={[nuve, pirel, tiko]} />
        <AvatarStack people={[suvo, lirya, ilvo, yelo, umlo, zefa]} size={28} max={4} />
      </div>
    ),
  },
  {
    id: 'PresenceDot',
    group: 'Identity',
    title: 'PresenceDot',
    // The dot has no text of its own here, so the label beside it says which status is meant. The
    // status is the key and has to stay unique.
    render: () => (
      <div className="qv-stage">
        {STATUSES.map(([status, label]) => (
          <span key={status} className="story-row qv-t-sm">
            <PresenceDot status={status} size={12} inline /> {label}
          </span>
        ))}
      </div>
    ),
  },
  { id: 'MemberRow', group: 'Identity', title: 'MemberRow', surface: 'panel', render: () => <MemberRowStory /> },
  { id: 'MemberList', group: 'Identity', title: 'MemberList', surface: 'panel', render: () => <MemberListStory /> },
  { id: 'ActivityCard', group: 'Identity', title: 'ActivityCard', render: () => <ActivityCardStory /> },
  { id: 'ProfileCard', group: 'Identity', title: 'ProfileCard', render: () => <ProfileCardStory /> },
  {
    id: 'Connections',
    group: 'Identity',
    title: 'Connections',
    // Only the first connection has an href, so the list shows an entry with a link next to
    // entries without one. Services are not repeated.
    render: () => (
      <div className="qv-stage">
        <Connections
          items={[
            { service: 'github', handle: 'pirelpng', href: 'https://profil.example/pirelpng' },
            { service: 'youtube', handle: 'Pirel Çekim' },
            { service: 'spotify', handle: 'pirel.png' },
            { service: 'steam', handle: 'pirelpng' },
            { service: 'website', handle: 'pirel.example' },
          ]}
        />
      </div>
    ),
  },
  { id: 'Portrait', group: 'Media', title: 'Portrait', render: () => <PortraitStory /> },
  { id: 'Emblem', group: 'Media', title: 'Emblem', render: () => <EmblemStory /> },
  { id: 'Scene', group: 'Media', title: 'Scene', render: () => <SceneStory /> },
  { id: 'Cover', group: 'Brand', title: 'Cover', surface: 'base', render: () => <CoverStory /> },
]
