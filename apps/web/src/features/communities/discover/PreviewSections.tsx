/*
 * Lays out the main column of a community preview: a notice on rule screening, then the
 * description, featured channels, rules and events. Each part depends on its own field and
 * vanishes when that is empty, so a bare community yields an empty column. The titled parts share
 * one wrapper that ties the region to its heading. Event rows also read the clock, the language
 * and the user's time zone setting to word their start times.
 */
import type { DiscoveryPreview } from '@kelva/contract/discovery'
import { Badge, Icon } from '@kelva/ui'
import { type ReactNode, useId } from 'react'
import { channelIcon } from '../../../core/communities/channelIcons'
import { formatEventWhen } from '../../../core/events/eventTime'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNow } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { RichText } from '../../chat'
import '@kelva/ui/components/Banner/Banner.css'

/** The main column: the community's description and its current activity. */
export function PreviewSections({ preview, isJoined }: { preview: DiscoveryPreview; isJoined: boolean }) {
  const { t } = useI18nNamespace('discover')
  const { community, featuredChannels, rules, events, rulesScreening } = preview
  // The screening notice speaks to people who have yet to join, so a member doesn't see it even
  // with rulesScreening on. The description and the rules are both rendered with a null
  // communityId, so RichText gets no community to work with.
  return (
    <div className="dprev-main">
      {rulesScreening && !isJoined && (
        // The kit's notice would be announced by screen readers as news.
        <div role="note" className="qv-banner qv-banner--accent">
          <Icon name="shield" size={18} />
          <div className="qv-banner-text">{t('preview.screening')}</div>
        </div>
      )}
      {community.longDescription && (
        <Section title={t('preview.about')}>
          <RichText content={community.longDescription} communityId={null} />
        </Section>
      )}
      {featuredChannels.length > 0 && (
        <Section title={t('preview.featuredChannels')}>
          <ul className="dprev-rows">
            {featuredChannels.map(({ id, type, name, topic }) => (
              <li key={id}>
                <Icon name={channelIcon(type)} size={18} />
                <span className="dprev-row-text">
                  <span className="qv-t-label">{name}</span>
                  {topic && <span className="qv-t-sm qv-c-3">{topic}</span>}
                </span>
              </li>
            ))}
          </ul>
        </Section>
      )}
      {rules && (
        <Section title={t('preview.rules')}>
          <RichText content={rules} communityId={null} />
        </Section>
      )}
      {events.length > 0 && (
        <Section title={t('preview.events')}>
          <EventRows events={events} />
        </Section>
      )}
    </div>
  )
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  // Several sections stand on the page at once, so each heading needs its own id; with a shared
  // one, aria-labelledby could name a section after the wrong heading.
  const id = useId()
  return (
    <section className="dprev-section" aria-labelledby={id}>
      <h2 id={id} className="qv-t-h3">
        {title}
      </h2>
      {children}
    </section>
  )
}

function EventRows({ events }: Pick<DiscoveryPreview, 'events'>) {
  const { t } = useI18nNamespace('discover')
  const language = useLanguage()
  // Read once for the whole list, so the rows are all worded against the same moment.
  const now = useNow()
  // Undefined while the store holds no settings, in which case formatEventWhen is called without a
  // zone.
  const timeZone = useGatewayStore((state) => state.settings?.timezone)
  // The separator belongs to the interest count, so at 0 both go and the line ends after the time.
  // The live badge follows the status alone; startsAt isn't compared with the clock here.
  return (
    <ul className="dprev-rows">
      {events.map(({ id, name, startsAt, interestedCount, status }) => (
        <li key={id}>
          <Icon name="calendar" size={18} />
          <span className="dprev-row-text">
            <span className="qv-t-label">{name}</span>
            <span className="qv-t-sm qv-c-3">
              {formatEventWhen(startsAt, now, language, timeZone)}
              {interestedCount > 0 && ` · ${t('preview.interested', { count: interestedCount })}`}
            </span>
          </span>
          {status === 'ACTIVE' && <Badge tone="live">{t('preview.live')}</Badge>}
        </li>
      ))}
    </ul>
  )
}
