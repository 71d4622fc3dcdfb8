/*
 * Joins the profile card of a person with the actions that fit them: writing a message, editing
 * roles, the friend button, the full profile and a menu. The data comes from the profile hook,
 * which is also given the author known from messages, while the gateway store tells the
 * relationship and whether roles can be edited. Actions that lead to another page close the card
 * first. A quick message is sent from the card itself, and its conversation opens only if the card
 * is still shown.
 */
import type { Snowflake, User } from '@kelva/contract/records'
import { Button, IconButton, Menu, ProfileCard, useToast } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { loadFeatureService } from '../../core/frame/featureServices'
import { openUserDialog, type ProfilePopoverTarget } from '../../core/frame/shellStores'
import { sendDirectMessage, useSocialErrorText } from '../../core/people/conversations'
import { useGatewayStore } from '../../core/realtime/store'
import { hasPage } from '../../core/routes/pages'
import { useI18nNamespace } from '../../core/texts/i18n'
import { assignableRoles, memberOf } from '../../shell/menus/memberRoles'
import { useUserMenu } from '../../shell/menus/useUserMenu'
import { FriendButton, useProfileCard } from '../profiles'
import './social.css'

interface ProfilePopoverCardProps {
  target: ProfilePopoverTarget
  onClose: () => void
}

/** A person's card with the actions for them. */
export function ProfilePopoverCard({ target, onClose }: ProfilePopoverCardProps) {
  const { userId, communityId } = target
  const { t } = useI18nNamespace('social')
  const navigate = useNavigate()
  const author = useMessageAuthor(userId)
  const { user, profile, hasFailed, isSelf, isDeactivated, card } = useProfileCard(userId, communityId, author)
  const relation = useGatewayStore((state) => state.relationships[userId]?.type)
  // Takes a community, a member record from the store or else from the profile, and at least one
  // assignable role. The selector returns a boolean, so changes in the store that leave the answer
  // the same cause no render here.
  const canEditRoles = useGatewayStore(
    (state) =>
      communityId !== null &&
      (memberOf(state, communityId, userId) ?? profile?.member) != null &&
      assignableRoles(state, communityId).length > 0,
  )
  const send = useQuickMessage(userId, onClose)
  const userMenu = useUserMenu()

  // Without a user there is nothing to draw, so only a status line appears. Once the user is
  // known, a failed profile still gives a card, with a note that it is partial.
  if (!user) {
    return (
      <p className="social-card-status qv-t-sm qv-c-2" role="status">
        {t(hasFailed ? 'card.unavailable' : 'card.loading')}
      </p>
    )
  }
  // The state travels with the navigation; the full profile gets the community this way, while the
  // profile settings get none.
  const leaveTo = (path: string, state?: unknown) => {
    onClose()
    navigate(path, { state })
  }
  // Leaves the card without a message field for the user's own account, for deactivated accounts
  // and for people the user has blocked.
  const canWrite = !isSelf && !isDeactivated && relation !== 'BLOCKED'
  return (
    <div className="social-card" style={card.style}>
      <ProfileCard
        {...card}
        onEditRoles={
          canEditRoles && communityId ? () => openUserDialog({ kind: 'roles', userId, communityId }) : undefined
        }
        onSendMessage={canWrite ? send : undefined}
      />
      {hasFailed && <p className="social-card-note qv-t-caption qv-c-3">{t('card.partial')}</p>}
      <div className="social-card-foot">
        {isSelf
          ? hasPage('/settings/profiles') && (
              <Button size="sm" variant="secondary" icon="edit" onClick={() => leaveTo('/settings/profiles')}>
                {t('card.editProfile')}
              </Button>
            )
          : !isDeactivated && <FriendButton user={user} size="sm" />}
        <Button size="sm" variant="ghost" onClick={() => leaveTo(`/u/${user.username}`, { communityId })}>
          {t('card.fullProfile')}
        </Button>
        {!isSelf && (
          <Menu
            label={t('menu.label', { name: card.person.name })}
            align="end"
            items={() => userMenu(userId, { user, communityId, anchor: target.anchor, onProfile: true })}
          >
            <IconButton icon="more" label={t('menu.more')} />
          </Menu>
        )}
      </div>
      <span className="qv-sr" role="status">
        {!profile && !hasFailed && t('card.loading')}
      </span>
    </div>
  )
}

/** The author of a message may have left since, so that only the message has their record. */
function useMessageAuthor(userId: Snowflake): User | undefined {
  const [author, setAuthor] = useState<User>()
  // The store is read once after the message feature has loaded and isn't subscribed to. Until
  // then the author is undefined.
  useEffect(() => {
    loadFeatureService('messages').then(
      ({ useMessageStore }) => setAuthor(useMessageStore.getState().authors[userId]),
      () => {}, // the profile contains the author too
    )
  }, [userId])
  return author
}

/** Sends one message and opens it in its conversation, unless the card was closed meanwhile. */
function useQuickMessage(userId: Snowflake, onClose: () => void): (text: string) => Promise<void> {
  const { toast, dismiss } = useToast()
  const errorText = useSocialErrorText()
  const navigate = useNavigate()
  const isShown = useRef(true)
  useEffect(() => {
    // Set again on every mount, because React's strict mode runs the cleanup and then the effect
    // once more in development; without this line the ref would stay false there.
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])
  return async (text) => {
    // Removes the error of an earlier attempt, which has the same id as the toast below.
    dismiss('open-conversation')
    try {
      const { id } = await sendDirectMessage(userId, text)
      // The message has been sent at this point. Someone who closed the card meanwhile stays on
      // their page.
      if (!isShown.current) return
      onClose()
      navigate(`/messages/${id}`)
    } catch (error) {
      toast({ id: 'open-conversation', tone: 'error', title: errorText(error) })
      // Thrown again so that the caller's promise rejects too and a failed message doesn't pass
      // for a sent one.
      throw error
    }
  }
}
