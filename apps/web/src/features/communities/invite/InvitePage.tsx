/*
 * Shows what an invite leads to and lets the reader accept it. InviteScreen waits for the session,
 * then reads the preview and picks a loading, failed or invitation view. All ways to join, by
 * button, after signing in or after verifying the mail address, run through the single join of
 * useJoining, so they share its busy flag and its error. Visitors are sent to sign in with a
 * return address and a remembered code, and both are needed when they come back for the join to
 * start by itself.
 */
import type { InvitePreview } from '@kelva/contract/communities'
import { AvatarStack, Badge, Banner, Button, CommunityIcon, Cover, EmptyState, Skeleton, Verified } from '@kelva/ui'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { Link, useNavigate, useParams, useSearchParams } from 'react-router'
import { AuthLayout } from '../../../auth/AuthLayout'
import { readMe } from '../../../auth/api'
import { useSessionStore } from '../../../core/account/session'
import { summaryToCommunityView, useInvite } from '../../../core/communities/communities'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { toBasicPersonView } from '../../../core/realtime/views'
import { stillHere } from '../../../core/routes/stillHere'
import { ApiError } from '../../../core/server/api'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { formatCompactNumber } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { acceptInvite } from './api'
import { rememberWantedInvite, takeWantedInvite } from './wantedInvite'
import './invitePage.css'

/**
 * Only the banner for EMAIL_NOT_VERIFIED shows this, so its code stays behind a dynamic import.
 */
const ResendVerification = lazyComponent(
  () => import('../../../auth/ResendVerification').then((module) => module.ResendVerification),
  ['auth'],
)

const BANNER_SEED = 5
/**
 * Limits the avatars only. The text beside them uses mutualFriendsCount, so with 8 mutual friends
 * at most five faces stand next to a count of 8.
 */
const SHOWN_FRIENDS = 5

/** The page of an invite link, with or without a session. */
export function InvitePage() {
  const { code = '' } = useParams()
  // The key resets the state: a failure with one invite must not be shown for another.
  return <InviteScreen key={code} code={code} />
}

/**
 * Holds the state of one invite code. The two joining hooks run before the early returns, because
 * hooks must be called in the same order on each render; they wait by themselves until their
 * conditions hold.
 */
function InviteScreen({ code }: { code: string }) {
  const status = useSessionStore((state) => state.status)
  // The flag turns true once the session status is settled. The answer depends on who asks, as its
  // member field shows.
  const preview = useInvite(code, status !== 'loading')
  const join = useJoining(code)
  useAutomaticJoin(code, preview.data, join.join, join.open)
  useJoinWhenVerified(join)

  if (status === 'loading' || preview.isPending) return <LoadingInvite />
  // The error matters only when there is no data: a failed refetch that leaves the earlier preview
  // in place keeps the invitation on screen.
  if (!preview.data) {
    return <FailedInvite error={preview.error} isBusy={preview.isFetching} onRetry={() => void preview.refetch()} />
  }
  return <Invitation code={code} invite={preview.data} join={join} isSignedIn={status === 'authenticated'} />
}

/**
 * The one place that accepts an invite. Its error drives more than the banner: it also starts the
 * waiting in useJoinWhenVerified and disables the button for BANNED.
 */
function useJoining(code: string) {
  const navigate = useNavigate()
  const { isBusy: isJoining, run } = useOneAtATime()
  const [error, setError] = useState<ApiError | null>(null)

  /** The back button must not lead from the community to the invite again. */
  const open = (communityId: string) => navigate(`/c/${communityId}`, { replace: true })

  const join = () =>
    run(async () => {
      // Must be called before the request. The function it returns is asked after the await, and
      // without that check a late answer would navigate whatever had happened in the meantime.
      const isHere = stillHere()
      // Removes the old banner, and also ends the waiting for a verified address until the answer
      // is in.
      setError(null)
      try {
        const { id } = await acceptInvite(code)
        if (isHere()) open(id)
      } catch (reason) {
        // The readers of error compare its code, so anything else that was thrown is wrapped. The
        // code UNKNOWN has no text of its own in JoinFailure and gets the general title.
        setError(reason instanceof ApiError ? reason : new ApiError(0, 'UNKNOWN', ''))
      }
    })
  return { join, open, isJoining, error }
}

/** People who clicked to join, and had to sign in first, need not click again. */
function useAutomaticJoin(
  code: string,
  invite: InvitePreview | undefined,
  join: () => void,
  open: (communityId: string) => void,
) {
  const isSignedIn = useSessionStore((state) => state.status === 'authenticated')
  const isWanted = useSearchParams()[0].get('join') === '1'
  // Limits the hook to one attempt for each mounted screen. It stays true after a failed join, so
  // a preview that is read again does not send a second request.
  const isDone = useRef(false)
  // Both functions are new on each render. The ref lets the effect call the current ones without
  // listing them as dependencies, which would run it after each render.
  const latest = useRef({ join, open })
  latest.current = { join, open }
  useEffect(() => {
    // Nothing is marked as done while a condition is still open, so the effect can run again when
    // the session or the preview arrives.
    if (isDone.current || !isSignedIn || !isWanted || !invite) return
    isDone.current = true
    // A member goes straight to the community without a request. For others the join=1 in the
    // address is not enough: takeWantedInvite must also confirm this code, which VisitorActions
    // remembered before leaving.
    if (invite.member) latest.current.open(invite.community.id)
    else if (takeWantedInvite(code)) latest.current.join()
  }, [code, isSignedIn, isWanted, invite])
}

/** Who comes back from the mail that verifies the address need not click again either. */
function useJoinWhenVerified({ join, error }: ReturnType<typeof useJoining>) {
  // Listening starts after a join was refused for this reason and stops when a new attempt clears
  // the error. If that attempt is refused in the same way, it starts again.
  const isAwaited = error?.code === 'EMAIL_NOT_VERIFIED'
  const latest = useRef(join)
  latest.current = join
  useEffect(() => {
    if (!isAwaited) return
    const comeBack = async () => {
      // The visibilitychange event also fires when the page is being hidden, and only the return
      // is of interest.
      if (document.hidden) return
      // Few people wait for this, and it comes with much of the signed-in frame.
      const taking = import('../../../core/account/takeMe').then(({ takeMe }) => takeMe(readMe))
      // A failed import or request is ignored. The check below then uses the profile already in
      // the store, and the listeners stay for the next return.
      await taking.catch(() => {})
      // Read from the store at this moment, because a value taken during rendering would be older
      // than the request above.
      if (useSessionStore.getState().me?.emailVerified) void latest.current()
    }
    window.addEventListener('focus', comeBack)
    document.addEventListener('visibilitychange', comeBack)
    return () => {
      window.removeEventListener('focus', comeBack)
      document.removeEventListener('visibilitychange', comeBack)
    }
  }, [isAwaited])
}

function LoadingInvite() {
  const { t } = useI18nNamespace('community')
  return (
    <AuthLayout title={t('invitePage.loading')}>
      <div className="cinvite" aria-busy="true">
        <Skeleton h={96} r="var(--radius-lg)" />
        <div className="cinvite-identity">
          <Skeleton w={64} h={64} r={18} />
          <div className="cinvite-text">
            <Skeleton w="60%" h={18} />
            <Skeleton w="40%" h={12} />
          </div>
        </div>
        <Skeleton h={44} r="var(--radius-md)" />
      </div>
    </AuthLayout>
  )
}

/** Codes that never existed, have expired, or have a wrong form. */
const isInvalidInvite = (error: unknown) =>
  error instanceof ApiError && (error.code === 'UNKNOWN_INVITE' || error.status === 404 || error.status === 400)

/**
 * Stands in for the invitation when there is no preview. An answer with status 404 gets the text
 * for invalid invites and no retry button, while a 500 gets the error's own text and a retry that
 * shows as busy during the fetch.
 */
function FailedInvite({ error, isBusy, onRetry }: { error: unknown; isBusy: boolean; onRetry: () => void }) {
  const { t } = useI18nNamespace('community')
  const errorText = useApiErrorText()
  const isSignedIn = useSessionStore((state) => state.status === 'authenticated')
  const isInvalid = isInvalidInvite(error)
  return (
    <AuthLayout title={t(isInvalid ? 'invitePage.invalidTitle' : 'invitePage.errorTitle')}>
      <EmptyState
        kind={isInvalid ? 'not-found' : 'server-error'}
        size={140}
        title=""
        description={isInvalid ? t('invitePage.invalidBody') : errorText(error)}
      />
      <div className="cinvite-actions">
        {!isInvalid && (
          <Button variant="secondary" icon="refresh" block loading={isBusy} onClick={onRetry}>
            {t('actions.retry')}
          </Button>
        )}
        <Link className="qv-btn qv-btn--primary qv-btn--block" to={isSignedIn ? '/home' : '/login'}>
          {t(isSignedIn ? 'home.goHome' : 'invitePage.login')}
        </Link>
      </div>
    </AuthLayout>
  )
}

/**
 * The whole result of useJoining is passed on, since the banner needs its error and the button
 * needs join, isJoining and error.
 */
interface InvitationProps {
  code: string
  invite: InvitePreview
  join: ReturnType<typeof useJoining>
  isSignedIn: boolean
}

function Invitation({ code, invite, join, isSignedIn }: InvitationProps) {
  const { t } = useI18nNamespace('community')
  const { community, inviter } = invite
  // The icon and the cover take this view, while the name, the description and the verified mark
  // are read from the summary itself.
  const view = summaryToCommunityView(community)
  return (
    <AuthLayout
      title={inviter ? t('invitePage.invitedBy', { name: inviter.displayName }) : t('invitePage.invited')}
      subtitle={t('invitePage.subtitle')}
    >
      <div className="cinvite">
        <div className="cinvite-banner" aria-hidden="true">
          <Cover image={view.banner} seed={BANNER_SEED} />
        </div>
        <div className="cinvite-identity">
          <CommunityIcon community={view} size={72} radius={22} />
          <div className="cinvite-text">
            <h2 className="cinvite-name">
              <span>{community.name}</span>
              {community.verified && <Verified size={18} label={t('hero.verified')} />}
            </h2>
            <InviteStats invite={invite} />
          </div>
        </div>
        {community.description && <p className="cinvite-about">{community.description}</p>}
        <InviteMeta invite={invite} />
        {invite.mutualFriends.length > 0 && (
          <p className="cinvite-friends">
            <AvatarStack people={invite.mutualFriends.map((user) => toBasicPersonView(user))} max={SHOWN_FRIENDS} />
            {t('invitePage.mutual', { count: invite.mutualFriendsCount })}
          </p>
        )}
        {join.error && <JoinFailure error={join.error} />}
        <div className="cinvite-actions">
          {isSignedIn ? <MemberActions invite={invite} join={join} /> : <VisitorActions code={code} />}
        </div>
      </div>
    </AuthLayout>
  )
}

function InviteStats({ invite }: { invite: InvitePreview }) {
  const { t } = useI18nNamespace('community')
  const language = useLanguage()
  return (
    <p className="cinvite-stats">
      <span className="is-online">{t('hero.online', { n: formatCompactNumber(invite.onlineCount, language) })}</span>
      <span>{t('hero.members', { n: formatCompactNumber(invite.memberCount, language) })}</span>
    </p>
  )
}

function InviteMeta({ invite: { channel, temporary, expiresAt } }: { invite: InvitePreview }) {
  const { t } = useI18nNamespace('community')
  // Each language other than English gets Turkish dates. The British locale puts the day before
  // the month.
  const locale = useLanguage() === 'en' ? 'en-GB' : 'tr-TR'
  // Avoids an empty paragraph when the invite has no channel, no temporary membership and no end.
  if (!channel && !temporary && !expiresAt) return null
  const date =
    expiresAt &&
    new Intl.DateTimeFormat(locale, { dateStyle: 'medium', timeStyle: 'short' }).format(new Date(expiresAt))
  return (
    <p className="cinvite-meta">
      {channel && <Badge icon="text-channel">{channel.name}</Badge>}
      {temporary && <Badge tone="warning">{t('invite.temporaryShort')}</Badge>}
      {date && <span>{t('invitePage.expires', { date })}</span>}
    </p>
  )
}

function MemberActions({ invite, join }: Pick<InvitationProps, 'invite' | 'join'>) {
  const { t } = useI18nNamespace('community')
  const navigate = useNavigate()
  // A plain navigation, so the back button returns to the invite here. After a join, open replaces
  // the history entry instead.
  if (invite.member) {
    return (
      <Button size="lg" block iconRight="chevron-right" onClick={() => navigate(`/c/${invite.community.id}`)}>
        {t('invitePage.open')}
      </Button>
    )
  }
  // Only a ban disables the button; after other failures it serves as the retry. As nothing but a
  // new attempt clears the error, a ban holds until the screen is mounted anew.
  return (
    <Button size="lg" block loading={join.isJoining} disabled={join.error?.code === 'BANNED'} onClick={join.join}>
      {t('invitePage.join')}
    </Button>
  )
}

function VisitorActions({ code }: { code: string }) {
  const { t } = useI18nNamespace('community')
  const navigate = useNavigate()
  // Encoded twice for two levels. The inner call keeps the code within one path segment, the outer
  // one keeps the query inside next: AbC123xy becomes %2Finvite%2FAbC123xy%3Fjoin%3D1. Without the
  // outer call, a code with an ampersand or a second parameter could end the value early.
  const next = encodeURIComponent(`/invite/${encodeURIComponent(code)}?join=1`)
  const enter = () => {
    // Has to come before the navigation, so that the code is already remembered when the user
    // returns. The register link does the same in its click handler.
    rememberWantedInvite(code)
    void navigate(`/login?next=${next}`)
  }
  return (
    <>
      <Button size="lg" block onClick={enter}>
        {t('invitePage.loginJoin')}
      </Button>
      <Link
        className="qv-btn qv-btn--ghost qv-btn--block"
        to={`/register?next=${next}`}
        onClick={() => rememberWantedInvite(code)}
      >
        {t('invitePage.register')}
      </Link>
    </>
  )
}

function JoinFailure({ error }: { error: ApiError }) {
  const { t } = useI18nNamespace('community')
  const errorText = useApiErrorText()
  // FORBIDDEN has several possible reasons, told apart in the details. This one changes only the
  // title; the body still comes from errorText.
  const isTooNew = error.code === 'FORBIDDEN' && error.details?.reason === 'ACCOUNT_TOO_NEW'
  // Errors whose title and body are both written for this page. Codes that are not listed fall
  // through to the general pair below.
  const own: Partial<Record<string, [title: string, body: ReactNode]>> = {
    BANNED: [t('invitePage.bannedTitle'), t('errors.BANNED')],
    EMAIL_NOT_VERIFIED: [
      t('invitePage.verifyTitle'),
      `${t('errors.EMAIL_NOT_VERIFIED')} ${t('invitePage.verifyBody')}`,
    ],
    UNKNOWN_INVITE: [t('invitePage.invalidTitle'), t('invitePage.invalidBody')],
  }
  const [title, body] = own[error.code] ?? [
    t(isTooNew ? 'invitePage.tooNewTitle' : 'invitePage.joinFailed'),
    errorText(error),
  ]
  // The outer alert role announces the failure when it appears. The banner has its own live
  // setting off, so that the message is not announced twice.
  return (
    <div role="alert">
      <Banner
        tone="danger"
        icon="warning"
        live="off"
        action={error.code === 'EMAIL_NOT_VERIFIED' && <ResendVerification />}
      >
        <strong>{title}</strong>
        <br />
        {body}
      </Banner>
    </div>
  )
}
