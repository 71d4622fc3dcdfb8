/*
 * Decides whether the settings of a community can be shown and, if so, builds their navigation and
 * the chosen section. Control passes through three gates: the gateway must be ready, the community
 * must be in the store, and at least one section must be visible to the user. Name and rights are
 * read from the store, so losing either while the page is open ends in a redirect. The section's
 * screen itself is drawn from a table by its id.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Suspense, useMemo, useState } from 'react'
import { Navigate, useLocation, useParams } from 'react-router'
import {
  type CommunitySettingsSectionId,
  SETTINGS_NAV_GROUPS,
  visibleCommunitySettingsSections,
} from '../../core/communities/communitySettings'
import { selectRealPermissions } from '../../core/communities/rolePreview'
import { useIsCommunityOwner } from '../../core/realtime/permissions'
import { useGatewayStore } from '../../core/realtime/store'
import { isInAppPath } from '../../core/routes/inAppPath'
import { ContentSkeleton } from '../../core/routes/placeholders'
import { useCommunitySettingsI18n } from '../../shell/parts/texts'
import { useLeaveGuard } from '../../shell/parts/unsaved'
import { SettingsFrame } from '../../shell/settingsFrame/SettingsFrame'
import { useLeaveSettings } from '../../shell/settingsFrame/useLeaveSettings'
import { SettingsSkeleton } from '../../shell/settingsKit'
import { COMMUNITY_SETTINGS_SCREENS } from './sections'

/** The settings of one community, as far as the user may see them. */
export function CommunitySettingsPage() {
  const { communityId = '' } = useParams()
  const isReady = useGatewayStore((state) => state.ready)
  // Until the gateway is ready, a missing community proves nothing and must not redirect. The key
  // gives each community fresh state; without it, wasThere of one would carry over to the next.
  return isReady ? <OneCommunity key={communityId} id={communityId} /> : <ContentSkeleton />
}

function OneCommunity({ id }: { id: Snowflake }) {
  const name = useGatewayStore((state) => state.communities[id]?.name)
  // useState keeps the value of the first rendering. A community known then and missing later
  // leads to /home, whereas an unknown one, such as 9, leads to /c/9.
  const [wasThere] = useState(name !== undefined)
  const sections = useVisibleSections(id)
  // The shell leads home from a community that is gone, and so must this page: the later of the two would win.
  if (name === undefined) return <Navigate to={wasThere ? '/home' : `/c/${id}`} replace />
  // This comes after the check for the name, since a community that is gone must lead home and not
  // to its own address.
  if (sections.length === 0) return <Navigate to={`/c/${id}`} replace />
  return <Settings id={id} name={name} sections={sections} />
}

/** Follows the user's rights while the page is open. The real ones: a role preview that is still running ends here. */
function useVisibleSections(id: Snowflake) {
  const perms = useGatewayStore((state) => selectRealPermissions(state, id))
  const isOwner = useIsCommunityOwner(id)
  return useMemo(() => visibleCommunitySettingsSections({ perms, isOwner }), [perms, isOwner])
}

interface SettingsProps {
  id: Snowflake
  name: string
  sections: ReturnType<typeof visibleCommunitySettingsSections>
}

function Settings({ id, name, sections }: SettingsProps) {
  const { t } = useCommunitySettingsI18n()
  const path = `/c/${id}/settings`
  const backTo: unknown = useLocation().state?.backTo
  // History state is untyped and may hold anything, so backTo is passed on only if it is a string
  // and a path within the app. Otherwise closing leads to the community.
  const close = useLeaveSettings(path, typeof backTo === 'string' && isInAppPath(backTo) ? backTo : `/c/${id}`)
  // SETTINGS_NAV_GROUPS sets the order of the groups. A group without visible sections stays in
  // the list with an empty one.
  const groups = SETTINGS_NAV_GROUPS.map((group) => ({
    id: group,
    title: group === 'community' ? name : t(`nav.groups.${group}`),
    ruled: group === 'danger',
    sections: sections
      .filter((section) => section.group === group)
      .map((section) => ({ ...section, title: t(`sections.${section.id}`), danger: group === 'danger' })),
  }))
  return (
    <SettingsFrame
      path={path}
      groups={groups}
      texts={{ nav: t('nav.label'), list: t('title', { name }), back: t('nav.label'), close: t('close') }}
      onClose={close}
    >
      {(section) => <Section id={section as CommunitySettingsSectionId} communityId={id} />}
    </SettingsFrame>
  )
}

function Section({ id, communityId }: { id: CommunitySettingsSectionId; communityId: Snowflake }) {
  const Screen = COMMUNITY_SETTINGS_SCREENS[id]
  // The guard lives below OneCommunity, so a redirect there unmounts it together with the section
  // and unsaved edits cannot hold the user on a page they may no longer see.
  useLeaveGuard({ query: true })
  return (
    <Suspense fallback={<SettingsSkeleton />}>
      <Screen communityId={communityId} />
    </Suspense>
  )
}
