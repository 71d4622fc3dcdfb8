/*
 * Shows what a person is doing now, with three results that exclude each other: a card for each
 * activity, else one card for the custom status, else a sentence that nothing is going on.
 * Activities come from the presence, while the status text arrives already chosen in
 * `customStatus`.
 */
import { ActivityCard, SectionTitle } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { sceneForActivity } from '../profileLook'
import type { PagePerson } from './usePagePerson'

/** The person's activities, or else their custom status. */
export function RightNow({ person: { user, presence, customStatus } }: { person: PagePerson }) {
  const { t } = useI18nNamespace('social')
  // Custom entries are taken out because `customStatus` covers them. Somebody with nothing but a
  // custom activity therefore has an empty list here, which is what lets the status card appear.
  const activities = presence.activities.filter(({ type }) => type !== 'custom')
  return (
    <section className="prof-section" aria-labelledby="profile-now">
      <SectionTitle id="profile-now" title={t('profile.now')} />
      {activities.map(({ type, name, detail = null, startedAt = null }) => (
        <ActivityCard
          key={`${type} ${name}`}
          activity={{ type, name, detail, startedAt, scene: sceneForActivity(type) }}
        />
      ))}
      {activities.length === 0 && customStatus && (
        <ActivityCard
          activity={{
            type: 'custom',
            name: customStatus,
            detail: null,
            startedAt: null,
            scene: sceneForActivity('custom'),
          }}
        />
      )}
      {activities.length === 0 && !customStatus && (
        <p className="qv-t-sm qv-c-3">{t('profile.nowEmpty', { name: user.displayName })}</p>
      )}
    </section>
  )
}
