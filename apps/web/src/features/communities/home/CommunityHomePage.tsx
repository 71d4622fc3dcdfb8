/*
 * Shows the home page of the community in the route, or a fallback when the gateway store does not
 * know it. The fetched page takes two paths: filtered for a role preview, it is what gets drawn,
 * while the unfiltered data feeds the editing hook. The resulting editing object is shared by the
 * content, which draws its draft layout and reports changes to it, and by the unsaved bar, which
 * saves or resets that draft. Alongside this, a new member is prompted once to read the rules.
 */
import type { CommunityHome } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button, EmptyState, useBreakpoint, useTopbarContext } from '@kelva/ui'
import { useEffect, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useCommunityHome } from '../../../core/communities/communities'
import { openModal, useModalStore } from '../../../core/frame/shellStores'
import { isPreviewingRoles, useHasCommunityPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { StatusPageLink } from '../../../core/routes/errorPages'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { CommunityUnsavedBar } from '../../../shell/CommunityUnsavedBar'
import { filterHomeForRolePreview } from '../../../shell/homeForRolePreview'
import { whenNobodyTypes } from '../../../shell/parts/whenNobodyTypes'
import { MissingCommunity } from '../MissingCommunity'
import { CommunityHero } from './CommunityHero'
import { CommunityHomeMobile, CommunityTopbar } from './CommunityHomeMobile'
import { CommunityHomeSkeleton } from './CommunityHomeSkeleton'
import { HomeGrid } from './HomeGrid'
import { HomeLayoutEditor } from './HomeLayoutEditor'
import { type HomeEditing, useHomeEditing } from './useHomeEditing'
import './home.css'

/** The first page that a member sees of a community. */
export function CommunityHomePage() {
  const { communityId = '' } = useParams()
  const isKnown = useGatewayStore((state) => communityId in state.communities)
  // Called here rather than in the keyed page below, so its record of the last prompt outlives a
  // switch to another community.
  useRulesPrompt(communityId)
  // The key mounts a new page for each community, so that an edit draft or other hook state of one
  // community cannot carry over to the next.
  return isKnown ? <CommunityPage key={communityId} communityId={communityId} /> : <MissingCommunity />
}

/** Shows the rules to a new member once a visit, as soon as no other dialog is open. */
function useRulesPrompt(communityId: Snowflake) {
  // A community that is not in the store counts as not pending, so nothing opens for it.
  const isPending = useGatewayStore((state) => state.communities[communityId]?.member.pending ?? false)
  const isDialogOpen = useModalStore((state) => state.modal !== null)
  // Holds only the community prompted last. After a prompt in A and then one in B, a return to A
  // prompts again if the member is still pending there.
  const prompted = useRef<Snowflake | null>(null)
  useEffect(() => {
    if (!isPending || isDialogOpen || prompted.current === communityId) return
    // The returned value becomes the cleanup of the effect, which React runs when a dependency
    // changes or the page goes away. If another dialog opens during the wait, the effect runs
    // again once that dialog has closed.
    return whenNobodyTypes(() => {
      // Marked only when the dialog really opens, so a wait that was broken off does not use up
      // the prompt. Closing the rules runs the effect again, and this mark then keeps them from
      // reopening.
      prompted.current = communityId
      openModal({ kind: 'rules', communityId, unasked: true })
    })
  }, [communityId, isPending, isDialogOpen])
}

/** During a role preview, the page as those roles would see it. */
function usePreviewedHome(communityId: Snowflake, home: CommunityHome | undefined): CommunityHome | undefined {
  // The community is not read here; it is a dependency of the memo below, which filters again when
  // it changes.
  const community = useGatewayStore((state) => state.communities[communityId])
  // A preview of another community's roles gives null here.
  const preview = useGatewayStore((state) => (isPreviewingRoles(state, communityId) ? state.rolePreview : null))
  // Without a preview, the page need not render again for messages and roles.
  const channels = useGatewayStore((state) => (preview ? state.channels : null))
  const roles = useGatewayStore((state) => (preview ? state.roles : null))
  // biome-ignore lint/correctness/useExhaustiveDependencies: the filter reads all of them from the store.
  return useMemo(
    () => home && filterHomeForRolePreview(useGatewayStore.getState(), communityId, home),
    [home, communityId, community, preview, channels, roles],
  )
}

function CommunityPage({ communityId }: { communityId: Snowflake }) {
  const { t } = useTranslation('community')
  const errorText = useApiErrorText()
  const isPhone = useBreakpoint() === 'mobile'
  const { leading } = useTopbarContext()
  const name = useGatewayStore((state) => state.communities[communityId]?.name)
  const { data, error, isFetching, refetch } = useCommunityHome(communityId)
  const home = usePreviewedHome(communityId, data)
  // Takes the fetched data and not the previewed home, so that what a role preview filters out
  // does not change the layout being edited.
  const editing = useHomeEditing(communityId, data)

  // The order of the cases matters. Content that is already there stays when a later fetch fails,
  // and the error appears only with nothing to show and no fetch running, so a retry brings back
  // the skeleton.
  const content = home ? (
    <HomeContent communityId={communityId} home={home} editing={editing} />
  ) : error && !isFetching ? (
    <div className="chome-failed">
      <EmptyState
        kind="server-error"
        title={t('home.errorTitle')}
        description={errorText(error)}
        action={
          <>
            <Button variant="secondary" icon="refresh" onClick={() => refetch()}>
              {t('actions.retry')}
            </Button>
            <StatusPageLink />
          </>
        }
      />
    </div>
  ) : (
    <CommunityHomeSkeleton />
  )
  // Shared by the phone and the wide layout. The unsaved bar stands beside the content and not
  // within it, so a draft can still be saved or reset whatever the content shows.
  const body = (
    <div className="chome-scroll">
      <div className="chome">
        {content}
        {editing.isDirty && (
          <CommunityUnsavedBar
            shaking={editing.isShaking}
            saving={editing.isSaving}
            isOvertaken={editing.isOvertaken}
            error={editing.error}
            onReset={editing.reset}
            onSave={editing.save}
          />
        )}
      </div>
    </div>
  )
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('home.label', { name })}>
      {isPhone ? (
        <CommunityHomeMobile communityId={communityId}>{body}</CommunityHomeMobile>
      ) : (
        <>
          {leading && <CommunityTopbar communityId={communityId} />}
          {body}
        </>
      )}
    </main>
  )
}

interface HomeContentProps {
  communityId: Snowflake
  home: CommunityHome
  editing: HomeEditing
}

function HomeContent({ communityId, home, editing }: HomeContentProps) {
  const { t } = useTranslation('community')
  const canEdit = useHasCommunityPermission(communityId, 'MANAGE_COMMUNITY')
  // Keeps the banner below on the page after the rules dialog has been closed, for as long as the
  // member is pending.
  const isPending = useGatewayStore((state) => state.communities[communityId]?.member.pending)
  // Relies on the editing hook having a layout whenever a home is shown. Both come from the same
  // fetched data, and the parent draws this component only when the home exists.
  const layout = editing.layout!
  // While editing, the cover appears even if its section is hidden, because its focus can be
  // changed on it. With a hidden cover and no editing, a user who may edit gets the bar with the
  // edit button instead.
  const showsHero = editing.isEditing || layout.sections.some(({ id, visible }) => id === 'hero' && visible)

  return (
    <>
      {editing.isEditing && (
        <>
          <div className="chome-editbar">
            <span className="qv-t-label">{t('homeEdit.mode')}</span>
            <Button variant="secondary" size="sm" onClick={editing.finish}>
              {t('homeEdit.done')}
            </Button>
          </div>
          <HomeLayoutEditor
            communityId={communityId}
            layout={layout}
            onChange={editing.change}
            hasBanner={Boolean(home.community.bannerUrl)}
          />
        </>
      )}
      {showsHero && (
        <CommunityHero
          communityId={communityId}
          home={home}
          focus={layout.bannerFocus}
          onEdit={canEdit && !editing.isEditing ? editing.begin : undefined}
          onFocusChange={editing.isEditing ? (bannerFocus) => editing.change({ bannerFocus }) : undefined}
        />
      )}
      {!showsHero && canEdit && (
        <div className="chome-herobar">
          <Button variant="secondary" size="sm" icon="edit" onClick={editing.begin}>
            {t('hero.edit')}
          </Button>
        </div>
      )}
      {isPending && (
        <Banner
          tone="accent"
          icon="shield"
          action={
            <Button size="sm" onClick={() => openModal({ kind: 'rules', communityId })}>
              {t('rules.review')}
            </Button>
          }
        >
          {t('rules.pending')}
        </Banner>
      )}
      <HomeGrid communityId={communityId} home={home} layout={layout} isEditing={editing.isEditing} />
    </>
  )
}
