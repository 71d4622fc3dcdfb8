/*
 * Picks the buttons in a profile's head by who is looked at. The reader's own profile gets an edit
 * button; anybody else gets a menu, preceded by contact buttons unless the account is deactivated.
 * Messages, calls and unblocking go through one `useOneAtATime`, whose busy flag holds them back
 * together, while the friend button and the menu stay outside it.
 */
import { Button, IconButton, Menu, Tooltip } from '@kelva/ui'
import { useNavigate } from 'react-router'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { useFriendActions } from '../../../core/people/useFriendActions'
import { useOpenConversation } from '../../../core/people/useOpenConversation'
import { hasPage } from '../../../core/routes/pages'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useUserMenu } from '../../../shell/menus/useUserMenu'
import { FriendButton } from '../FriendButton'
import type { PagePerson } from './usePagePerson'

/** The reader's actions for the person. */
export function ProfileActions({ person }: { person: PagePerson }) {
  const { t } = useI18nNamespace('social')
  const navigate = useNavigate()
  const { user, isSelf, isDeactivated } = person
  if (isSelf) {
    // Without the settings page the button would lead nowhere, so the whole row is left out.
    if (!hasPage('/settings/profiles')) return null
    return (
      <div className="prof-actions">
        <Button variant="secondary" icon="edit" onClick={() => navigate('/settings/profiles')}>
          {t('card.editProfile')}
        </Button>
      </div>
    )
  }
  return (
    <div className="prof-actions">
      {!isDeactivated && <ContactButtons person={person} />}
      <MoreMenu user={user} />
    </div>
  )
}

/**
 * A blocked person gets message, unblock and an inert call button; a bot gets message, the friend
 * button and the inert call button; others get message, the friend button, voice and video.
 */
function ContactButtons({ person: { user, relation } }: { person: PagePerson }) {
  const { t } = useI18nNamespace('social')
  const { unblock } = useFriendActions(user)
  const openConversation = useOpenConversation()
  const { isBusy, run } = useOneAtATime()
  const isBlocked = relation === 'BLOCKED'
  // Both kinds open the same conversation as the message button and differ only in the `call`
  // option.
  const call = (kind: 'voice' | 'video') => run(() => openConversation(user.id, { call: kind }))
  return (
    <>
      <Button icon="messages" loading={isBusy} onClick={() => run(() => openConversation(user.id))}>
        {t('profile.message')}
      </Button>
      {isBlocked ? (
        <Button variant="secondary" disabled={isBusy} onClick={() => run(unblock)}>
          {t('friends.unblock')}
        </Button>
      ) : (
        <FriendButton user={user} />
      )}
      {isBlocked || user.bot ? (
        <UnreachableCall />
      ) : (
        <>
          <Button variant="secondary" icon="phone" disabled={isBusy} onClick={() => call('voice')}>
            {t('profile.call')}
          </Button>
          <IconButton icon="camera" label={t('profile.video')} disabled={isBusy} onClick={() => call('video')} />
        </>
      )}
    </>
  )
}

/** Keeps the focus, so that its reason can be read. */
function UnreachableCall() {
  const { t } = useI18nNamespace('social')
  // The reason comes from the `voice` texts and the label from `social`, so this `t` is renamed to
  // keep both in scope.
  const { t: voiceText } = useI18nNamespace('voice')
  return (
    <Tooltip content={voiceText('call.cannotCall')}>
      <Button variant="secondary" icon="phone" state="disabled" aria-disabled>
        {t('profile.call')}
      </Button>
    </Tooltip>
  )
}

/**
 * `items` is a function, which leaves it to `Menu` when the entries are built.
 */
function MoreMenu({ user }: Pick<PagePerson, 'user'>) {
  const { t } = useI18nNamespace('social')
  const userMenu = useUserMenu()
  return (
    <Menu
      label={t('menu.label', { name: user.displayName })}
      align="end"
      items={() => userMenu(user.id, { user, onProfile: true })}
    >
      <IconButton icon="more" label={t('menu.more')} />
    </Menu>
  )
}
