/*
 * Turns the user name in the address into a page, in one of four outcomes: the loaded profile, a
 * redirect to the person's new name, an error or a skeleton. The order of the checks in
 * `ProfilePage` matters, since a cached profile and an error can exist at the same time.
 * `LoadedProfile` then merges the profile with realtime state once and hands the result to the
 * head and the tabs. It also owns the selected tab and the opened picture, which the tabs change
 * through callbacks.
 */
import type { UserProfile } from '@kelva/contract/profiles'
import type { Snowflake } from '@kelva/contract/records'
import { toCode } from '@kelva/shared/folding'
import { Button, EmptyState, Lightbox, type LightboxItem, Skeleton, Tabs } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { Navigate, useLocation, useParams } from 'react-router'
import { StatusPageLink } from '../../../core/routes/errorPages'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { MobileNavButtons } from '../../../shell/MobileNavButtons'
import { useProfileByUsername } from '../api'
import { GalleryTab } from './Gallery'
import { MutualsTab } from './MutualsTab'
import { OverviewTab } from './OverviewTab'
import { ProfileHead } from './ProfileHead'
import { RightNow } from './RightNow'
import { usePagePerson } from './usePagePerson'
import './profilePage.css'

/**
 * The order here is the order of the tabs. Each value is also part of a text key and of the
 * panel's element id, so a new one needs a `profile.tabs` text and a panel below.
 */
const TABS = ['overview', 'activity', 'mutuals', 'gallery'] as const
type Tab = (typeof TABS)[number]

const GALLERY_SEED = 21

/** The complete profile of one person. */
export function ProfilePage() {
  const { username = '' } = useParams()
  const { state } = useLocation()
  const { data: profile, error, refetch } = useProfileByUsername(username)
  // Only a 404 means that nobody has this name; other errors say nothing about the person.
  const isGone = error instanceof ApiError && error.status === 404

  // A short loss of the connection does not remove the shown profile.
  if (profile && !isGone) {
    // `state` is null when the page is opened directly, and then no community is known. The key is
    // the user's id, so going to another person resets the tab and the opened picture, while a
    // changed user name alone does not.
    const openedFrom = (state as { communityId?: Snowflake | null } | null)?.communityId ?? null
    return <LoadedProfile key={profile.user.id} profile={profile} openedFrom={openedFrom} />
  }
  // The person has changed their user name since the page was opened.
  if (profile && profile.user.username !== toCode(username)) {
    // Reached only with a 404 while a profile is still cached. If the page was opened as `/u/ece`
    // and the cached user is now `ece2`, this leads to `/u/ece2`. `replace` keeps the dead address
    // out of the history, and `state` is passed on so that the community is not lost. With an
    // unchanged name the 404 falls through to the error below.
    return <Navigate to={`/u/${profile.user.username}`} state={state} replace />
  }
  if (error) return <MissingProfile isGone={isGone} onRetry={() => void refetch()} />
  return <ProfileSkeleton />
}

function LoadedProfile({ profile, openedFrom }: { profile: UserProfile; openedFrom: Snowflake | null }) {
  const { t } = useI18nNamespace('social')
  const person = usePagePerson(profile)
  const { user, isSelf } = person
  const [tab, setTab] = useState<Tab>('overview')
  // The index into `pictures`, or null while the lightbox is closed. The gallery can shrink while
  // a picture is open: with index 2 and only two pictures left, the check against the length
  // closes the lightbox instead of showing a missing item.
  const [opened, setOpened] = useState<number | null>(null)

  const name = user.displayName
  // The overview, the gallery and the lightbox share this array, so an index from either tab means
  // the same picture in the lightbox. Seeds and spoken numbers follow the position: the first
  // picture has seed 21 and number 1. The memo keeps the array's identity when only the tab or the
  // opened picture changes.
  const pictures = useMemo(
    () =>
      profile.gallery.map(
        ({ id, url, art, width, height }, index): LightboxItem => ({
          id,
          kind: 'image',
          src: url,
          original: url,
          art,
          seed: index + GALLERY_SEED,
          width,
          height,
          alt: t('profile.galleryItem', { name, index: index + 1 }),
        }),
      ),
    [profile.gallery, name, t],
  )
  // Friends and communities are added up: 3 friends and 2 communities show as 5. One has nothing
  // in common with oneself, hence 0.
  const mutualsCount = isSelf ? 0 : profile.mutualFriendsCount + profile.mutualCommunities.length
  const items = TABS.map((value) => ({
    value,
    label: t(`profile.tabs.${value}`),
    count: value === 'mutuals' ? mutualsCount : undefined,
    quietCount: true,
  }))

  // The panel's id and `aria-labelledby` must fit the ids that `Tabs` forms from `idPrefix`. Only
  // the selected tab's content is mounted, so state inside a tab is lost on leaving it.
  return (
    <main
      className={['qv-panel qv-panel--content qv-main prof', person.className].filter(Boolean).join(' ')}
      style={person.style}
      aria-label={t('profile.label', { name })}
    >
      <ProfileHead profile={profile} person={person} />
      <div className="prof-tabs">
        <Tabs
          variant="underline"
          idPrefix="profile"
          label={t('profile.sections')}
          items={items}
          value={tab}
          onValueChange={setTab}
        />
      </div>
      <div id={`profile-panel-${tab}`} role="tabpanel" aria-labelledby={`profile-tab-${tab}`} className="prof-panel">
        {tab === 'overview' && (
          <OverviewTab
            profile={profile}
            person={person}
            openedFrom={openedFrom}
            pictures={pictures}
            onOpenPicture={setOpened}
            onShowGallery={() => setTab('gallery')}
          />
        )}
        {tab === 'activity' && <RightNow person={person} />}
        {tab === 'mutuals' && <MutualsTab profile={profile} isSelf={isSelf} />}
        {tab === 'gallery' && <GalleryTab pictures={pictures} isSelf={isSelf} onOpen={setOpened} />}
      </div>
      <Lightbox
        items={pictures}
        index={opened ?? 0}
        onIndexChange={setOpened}
        open={opened !== null && opened < pictures.length}
        onOpenChange={(open) => !open && setOpened(null)}
      />
    </main>
  )
}

/**
 * Trying again is offered only for failures other than a 404. Both cases set heading level 1,
 * because `ProfileHead` with the page's usual `h1` is not there.
 */
function MissingProfile({ isGone, onRetry }: { isGone: boolean; onRetry: () => void }) {
  const { t } = useI18nNamespace('social')
  return (
    <main className="qv-panel qv-panel--content qv-main prof-missing" aria-label={t('profile.title')}>
      <div className="prof-banner-buttons">
        <MobileNavButtons />
      </div>
      {isGone ? (
        <EmptyState
          kind="not-found"
          headingLevel={1}
          title={t('profile.notFound')}
          description={t('profile.notFoundBody')}
        />
      ) : (
        <EmptyState
          kind="server-error"
          headingLevel={1}
          title={t('profile.loadFailed')}
          description={t('profile.loadFailedBody')}
          action={
            <>
              <Button onClick={onRetry}>{t('actions.retry')}</Button>
              <StatusPageLink />
            </>
          }
        />
      )}
    </main>
  )
}

/**
 * Uses the classes and the avatar size of 136 from the loaded page, so that little moves when the
 * profile arrives.
 */
function ProfileSkeleton() {
  const { t } = useI18nNamespace('social')
  return (
    <main className="qv-panel qv-panel--content qv-main prof" aria-busy="true" aria-label={t('profile.loading')}>
      <Skeleton w="100%" h={232} r={0} className="prof-banner" />
      <div className="prof-head">
        <Skeleton circle w={136} h={136} className="prof-avatar" />
        <div className="prof-identity">
          <Skeleton w={220} h={28} />
          <Skeleton w={160} h={14} />
        </div>
      </div>
      <div className="prof-panel prof-columns">
        <Skeleton w="100%" h={180} r={16} />
        <Skeleton w="100%" h={180} r={16} />
      </div>
    </main>
  )
}
