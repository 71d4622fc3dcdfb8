/*
 * Offers up to six suggested communities under a heading that depends on whether the person has
 * joined any yet.
 */
import type { HomeData } from '@kelva/contract/home'
import { useTranslation } from 'react-i18next'
import { useGatewayStore } from '../../core/realtime/store'
import { CommunityGrid } from '../communities'
import { HomeLink } from './HomeLink'
import { HomeSection } from './HomeSection'

const SHOWN = 6

/** Public communities that the person may like; for people without any, their first way to one. */
export function HomeSuggestedCommunities({ data: { state, suggestedCommunities } }: { data: HomeData }) {
  const { t } = useTranslation('home')
  // False while the settings are missing and for an empty list. The extra line needs both chosen
  // interests and no communities.
  const hasInterests = useGatewayStore((store) => !!store.settings?.onboarding?.interests?.length)
  // Also names the grid, so heading and label agree.
  const title = t(state.noCommunities ? 'newUser.communitiesTitle' : 'suggested.title')
  return (
    <HomeSection
      title={title}
      sub={state.noCommunities && hasInterests && t('newUser.communitiesBody')}
      action={<HomeLink to="/discover">{t('suggested.discover')}</HomeLink>}
    >
      <CommunityGrid list={suggestedCommunities.slice(0, SHOWN)} label={title} />
    </HomeSection>
  )
}
