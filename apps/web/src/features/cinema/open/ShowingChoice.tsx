/*
 * Collects what only a community showing has: an optional name and an optional event that it
 * belongs to. The events are the community's upcoming ones, narrowed to this very channel; when
 * there are none, the event chips are left out. Both values go to the caller's choices as partial
 * changes, and salonRequest sends them only for the type 'community' and only when they are not
 * empty.
 */
import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { Input } from '@kelva/ui'
import { useCommunityEvents } from '../../../core/events/events'
import { useEventZone } from '../../../core/events/eventTime'
import { localeTag } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { ChoiceChips } from './ChoiceChips'
import { ChoiceGroup, Note } from './ChoiceGroup'
import type { OpenSalonTarget, SalonChoices } from './salonPlan'

interface ShowingChoiceProps {
  target: OpenSalonTarget
  choices: SalonChoices
  onChange: (change: Partial<SalonChoices>) => void
}

/** The name of a community's showing, and the event that it belongs to. */
export function ShowingChoice({ target, choices, onChange }: ShowingChoiceProps) {
  const { t } = useI18nNamespace('cinema')
  const language = useLanguage()
  const timeZone = useEventZone()
  const events = useEventsOf(target)
  // The time is written in the zone from useEventZone, so that all chips agree on one. The hour
  // cycle is fixed whatever the locale prefers: h23 writes midnight as 00, not as 24 or 12.
  const eventLabel = (name: string, startsAt: string) => {
    const when = new Date(startsAt).toLocaleString(localeTag(language), {
      weekday: 'short',
      hour: '2-digit',
      minute: '2-digit',
      hourCycle: 'h23',
      timeZone,
    })
    return t('open.eventChip', { name, when })
  }
  return (
    <ChoiceGroup label={t('open.showing')}>
      <Input
        icon="stage"
        label={t('open.showingName')}
        placeholder={t('open.showingNamePlaceholder')}
        maxLength={CINEMA_LIMITS.nameMax}
        value={choices.name}
        onChange={(event) => onChange({ name: event.target.value })}
      />
      {events.length > 0 && (
        <ChoiceChips<Snowflake | null>
          label={t('open.event')}
          value={choices.eventId}
          onChange={(eventId) => onChange({ eventId })}
          options={[
            { value: null, label: t('open.eventNone') },
            ...events.map(({ id, name, startsAt }) => ({
              value: id,
              label: eventLabel(name, startsAt),
              icon: 'calendar' as const,
            })),
          ]}
        />
      )}
      <Note>{t(choices.eventId ? 'open.eventHelp' : 'open.showingHelp')}</Note>
    </ChoiceGroup>
  )
}

/** The events planned on the stage; none when they cannot be read. */
function useEventsOf({ channelId, channelType, communityId }: OpenSalonTarget) {
  // Hooks must run on each render, so this one is called even without a community, with an empty
  // id. Its last argument is true only for a stage channel whose community is known.
  const { data } = useCommunityEvents(communityId ?? '', 'upcoming', false, channelType === 'STAGE' && !!communityId)
  // Joins the pages loaded so far; while there is no data the list is empty, and the form works
  // without events.
  const events = data?.pages.flatMap((page) => page.events) ?? []
  return events.filter(
    (event) => event.channelId === channelId && (event.status === 'SCHEDULED' || event.status === 'ACTIVE'),
  )
}
