/*
 * Draws the user's profile card from the unsaved form, so edits show at once. Names, texts, tags,
 * accent and pictures come from `form`; id, username and flags from `me`; the status from the
 * gateway store; the cosmetics from the loaded profile. An empty or blank display name falls back
 * to the username.
 */
import type { User } from '@kelva/contract/records'
import { Icon, ProfileCard } from '@kelva/ui'
import { Link } from 'react-router'
import { interestName } from '../../../core/people/interests'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useProfile } from '../api'
import { cosmeticClasses, profileAccentStyle, profileBadges } from '../profileLook'
import type { ProfileForm } from './useProfileForm'
import '../../../core/people/cosmetics.css'

/** The user's own card as others will see it after saving. */
export function ProfilePreview({ me, form }: { me: User; form: ProfileForm }) {
  const { t } = useI18nNamespace('profile')
  // Interest names are looked up with this namespace's texts, not with those of the profile.
  const { t: socialText } = useI18nNamespace('social')
  const { values, avatar, banner } = form
  // Without a presence entry the user counts as online; an entry of `offline` is shown as
  // `invisible` below.
  const status = useGatewayStore((state) => state.presences[me.id]?.status ?? 'online')
  // Undefined until the profile has loaded, so the card is drawn without waiting for it.
  const cosmetics = useProfile('@me').data?.cosmetics
  return (
    <aside className="prof-preview" aria-label={t('preview.label')}>
      <div className="qv-t-micro qv-c-3">{t('preview.title')}</div>
      <ProfileCard
        dialog={false}
        className={cosmeticClasses(cosmetics)}
        style={profileAccentStyle(values.accentColor)}
        person={{
          id: me.id,
          name: values.displayName.trim() || me.username,
          handle: me.username,
          avatar,
          // People who look at their own profile are online, whatever others see.
          status: status === 'offline' ? 'invisible' : status,
        }}
        banner={banner}
        badges={profileBadges(me.flags, t('preview.staff'))}
        pronouns={values.pronouns.trim()}
        bio={values.bio}
        tags={values.tags.map((tag) => interestName(tag, socialText))}
        activity={null}
      />
      <Link to={`/u/${me.username}`} className="qv-btn qv-btn--ghost qv-btn--sm">
        {t('preview.open')}
        <Icon name="chevron-right" size={16} />
      </Link>
    </aside>
  )
}
