/*
 * Renders the choice of the event's type and, depending on it, either a free text location or a
 * list of channels. Both write into the draft through update, and the form hands back the options
 * that fit the type. Once the event is live, the type and the channel are locked.
 */
import { EVENT_LIMITS, EVENT_TYPES } from '@kelva/contract/events'
import { Icon, Input, RadioGroup, SelectField } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { EVENT_TYPE_ICONS } from '../../../core/events/eventLook'
import type { EventForm } from './useEventForm'

/** What kind of event it is, and where it takes place. */
export function PlaceStep({ form }: { form: EventForm }) {
  const { t } = useTranslation('events')
  // A change of type sends the type alone. If the chosen channel does not fit the new type,
  // useEventForm puts the first fitting one into the draft, or an empty id when there is none.
  const { draft, update, problems, isLive } = form
  return (
    <div className="event-place">
      <RadioGroup
        className="event-kinds"
        label={t('form.typeLabel')}
        value={draft.type}
        onValueChange={(type) => update({ type })}
        options={EVENT_TYPES.map((type) => ({
          value: type,
          label: (
            <span className="event-kind">
              <Icon name={EVENT_TYPE_ICONS[type]} size={18} />
              {t(`type.${type}`)}
            </span>
          ),
          description: t(`form.typeHelp.${type}`),
          disabled: isLive,
        }))}
      />
      {draft.type === 'EXTERNAL' ? (
        <Input
          label={t('form.location')}
          icon="location"
          placeholder={t('form.locationPlaceholder')}
          maxLength={EVENT_LIMITS.locationLength}
          help={t('form.locationHelp')}
          error={problems.location && t(`form.errors.${problems.location}`)}
          value={draft.location}
          onChange={(event) => update({ location: event.target.value })}
        />
      ) : (
        <ChannelField form={form} />
      )}
    </div>
  )
}

function ChannelField({ form: { draft, event, options, update, problems, isLive } }: { form: EventForm }) {
  const { t } = useTranslation('events')
  // False when the event keeps a channel that the user cannot see. That channel then gets an
  // option of its own: with options 4 and 5 and channelId 9, the list begins with 9. Without it,
  // the select would have no entry for its value.
  const isListed = options.some(({ id }) => id === draft.channelId)
  // An empty list alone is not enough for this hint, because a kept channel must still be shown.
  if (options.length === 0 && !draft.channelId) {
    return (
      <p role="alert" className="event-hint qv-t-sm">
        {t('form.noChannels')}
      </p>
    )
  }
  return (
    <SelectField
      label={t('form.channel')}
      help={t('form.channelHelp')}
      error={problems.channel && t(`form.errors.${problems.channel}`)}
      disabled={isLive}
      value={draft.channelId}
      onChange={(change) => update({ channelId: change.target.value })}
    >
      {!isListed && <option value={draft.channelId}>{event?.channel?.name ?? t('form.hiddenChannel')}</option>}
      {options.map(({ id, name }) => (
        <option key={id} value={id}>
          {name}
        </option>
      ))}
    </SelectField>
  )
}
