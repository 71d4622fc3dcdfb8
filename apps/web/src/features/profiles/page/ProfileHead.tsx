/*
 * Draws the top of a profile: banner, avatar, name, badges, a line of facts and the actions. The
 * data comes from two sides: `person` carries the merged realtime state, such as name, status and
 * relation, while `profile` supplies what is only read from the server, such as pronouns and
 * badges. The small components below each decide for themselves whether they have something to
 * show, and return null if not.
 */
import type { UserProfile } from '@kelva/contract/profiles'
import { Avatar, Cover, Icon, IconButton, PresenceLabel, Tooltip, useMobileLayout } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useNavigate } from 'react-router'
import { hasPage } from '../../../core/routes/pages'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { MobileNavButtons } from '../../../shell/MobileNavButtons'
import { BADGE_ICONS, cosmeticBadge, profileBadgeIds } from '../profileLook'
import { ProfileActions } from './ProfileActions'
import type { PagePerson } from './usePagePerson'

/**
 * The seed is the same for everybody, so it does not vary the cover from person to person.
 */
const BANNER_SEED = 8

interface ProfileHeadProps {
  profile: UserProfile
  person: PagePerson
}

export function ProfileHead({ profile, person }: ProfileHeadProps) {
  const { user, view, isSelf } = person
  return (
    <header>
      <div className="prof-banner">
        <Cover image={{ src: user.bannerUrl ?? null, art: user.bannerArt ?? null }} seed={BANNER_SEED} />
        <div className="prof-banner-buttons">
          <MobileNavButtons />
          {isSelf && <SettingsButton />}
        </div>
      </div>
      <div className="prof-head">
        <Avatar person={view} size={136} status={view.status ?? 'offline'} decorative className="prof-avatar" />
        <div className="prof-identity">
          <div>
            <h1 className="qv-t-h1 prof-name">{view.name}</h1>
            <Badges profile={profile} />
          </div>
          <p className="qv-t-sm qv-c-2 prof-line">
            <span>
              <PresenceLabel status={view.status ?? 'offline'} />@{user.username}
            </span>
            {profile.pronouns && <span>{profile.pronouns}</span>}
            <Relation person={person} />
          </p>
        </div>
        <ProfileActions person={person} />
      </div>
    </header>
  )
}

function SettingsButton() {
  const { t } = useI18nNamespace('mobile')
  const navigate = useNavigate()
  // The hook must stay first in this condition: after `hasPage` it would be skipped in some
  // renders, which breaks React's rule that hooks run in the same order each time.
  if (!useMobileLayout() || !hasPage('/settings')) return null
  return <IconButton icon="settings" label={t('profile.settings')} onClick={() => navigate('/settings')} />
}

function Badges({ profile }: { profile: UserProfile }) {
  const { t } = useI18nNamespace('social')
  const language = useLanguage()
  // Flag badges come first, in the order of `profileBadgeIds`, then at most one cosmetic badge.
  // Its id starts with `zel:`, so it cannot collide with a flag badge's id when both serve as list
  // keys.
  const badges = [
    ...profileBadgeIds(profile.badges).map((id) => ({ id, icon: BADGE_ICONS[id], label: t(`badges.${id}`) })),
    ...cosmeticBadge(profile.cosmetics, t, language),
  ]
  // An empty list would still carry its label for screen readers, so it is not rendered.
  if (badges.length === 0) return null
  return (
    <ul className="prof-badges" aria-label={t('profile.badges')}>
      {badges.map(({ id, icon, label }) => (
        <li key={id}>
          <Tooltip content={label}>
            {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the hint with its name opens on focus */}
            <span role="img" aria-label={label} tabIndex={0}>
              <Icon name={icon} size={16} />
            </span>
          </Tooltip>
        </li>
      ))}
    </ul>
  )
}

function Relation({ person: { isDeactivated, relation } }: { person: PagePerson }): ReactNode {
  const { t } = useI18nNamespace('social')
  // This comes before the relation, so a deactivated friend is shown as deactivated and not as a
  // friend.
  if (isDeactivated) return <span>{t('profile.deactivated')}</span>
  switch (relation) {
    case 'FRIEND':
      return (
        <span className="prof-friend">
          <Icon name="friends" size={14} />
          {t('profile.friends')}
        </span>
      )
    case 'PENDING_OUT':
      return <span>{t('profile.requestSent')}</span>
    case 'PENDING_IN':
      return <span>{t('profile.requestReceived')}</span>
    case 'BLOCKED':
      return <span>{t('profile.blocked')}</span>
    // Covers null, which stands for the reader themselves and for people without a relationship to
    // the reader.
    default:
      return null
  }
}
