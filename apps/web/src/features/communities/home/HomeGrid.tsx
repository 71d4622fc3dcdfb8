/*
 * Maps section ids to components and draws the visible ones in a main and a side column. The
 * layout decides which sections appear and in what order, while the home supplies their data. The
 * map also serves the layout editor, which offers just the sections found in it. During editing,
 * the featured cards follow the unsaved choice instead of the saved one.
 */
import type { CommunityHome, HomeLayout } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import type { HomeSection } from '@kelva/contract/tables'
import type { ComponentType } from 'react'
import { useTranslation } from 'react-i18next'
import { splitHomeSections } from './homeLayout'
import { AnnouncementSection } from './sections/AnnouncementSection'
import { FeaturedChannelsSection } from './sections/FeaturedChannelsSection'
import type { HomeSectionProps } from './sections/HomeSectionFrame'
import { NewMembersSection } from './sections/NewMembersSection'
import { PopularThreadsSection } from './sections/PopularThreadsSection'
import { RecentMediaSection } from './sections/RecentMediaSection'
import { UpcomingEventSection } from './sections/UpcomingEventSection'
import { VoiceRoomsSection } from './sections/VoiceRoomsSection'
import { WelcomeSection } from './sections/WelcomeSection'

/** The component of each section. A section without one is not shown, and not offered by the editor. */
export const SECTION_VIEWS: Partial<Record<HomeSection, ComponentType<HomeSectionProps>>> = {
  featured: FeaturedChannelsSection,
  announcement: AnnouncementSection,
  popular: PopularThreadsSection,
  welcome: WelcomeSection,
  voice: VoiceRoomsSection,
  upcoming: UpcomingEventSection,
  media: RecentMediaSection,
  newMembers: NewMembersSection,
}

interface HomeGridProps {
  communityId: Snowflake
  home: CommunityHome
  layout: HomeLayout
  isEditing: boolean
}

/** The sections in their two columns. */
export function HomeGrid({ communityId, home, layout, isEditing }: HomeGridProps) {
  const { t } = useTranslation('community')
  // The cover has no entry in the map, so it falls out here; the page draws it above the grid.
  // This filter is also what lets the drawing function below assume a component for each id.
  const { main, side } = splitHomeSections(layout.sections.filter(({ id }) => id in SECTION_VIEWS))
  // Also reached when the cover is the only visible section.
  if (main.length === 0 && side.length === 0) return <p className="qv-t-sm qv-c-3">{t('home.allHidden')}</p>

  // Newly chosen channels have no card yet: the server creates it when the choice is saved.
  const shown = isEditing ? { ...home, featured: chosenCards(home, layout) } : home
  const draw = (id: HomeSection) => {
    const Section = SECTION_VIEWS[id]!
    return (
      <Section key={id} home={shown} communityId={communityId} editing={isEditing} welcomeText={layout.welcomeText} />
    )
  }
  // The main column stays even when it is empty, whereas the side column and its class appear only
  // together.
  return (
    <div className={`chome-grid ${side.length > 0 ? 'has-side' : ''}`}>
      <div className="chome-column">{main.map(draw)}</div>
      {side.length > 0 && <div className="chome-column">{side.map(draw)}</div>}
    </div>
  )
}

/**
 * Follows the order of the chosen ids and skips those without a card. With ids 7, 3, 9 and cards
 * for 3 and 7, it gives the cards of 7 and 3.
 */
function chosenCards({ featured }: CommunityHome, { featuredChannelIds }: HomeLayout) {
  return featuredChannelIds.flatMap((id) => featured.find(({ channel }) => channel.id === id) ?? [])
}
