/*
 * Renders the fields for the details of an event beside a live preview, both fed by the same form
 * object. Each change goes through update into the draft and comes back as the field's value, so
 * the preview follows while the user types. Error codes in problems become texts through the
 * form.errors keys. Validation, upload and saving are left to useEventForm.
 */
import { LIMITS } from '@kelva/contract/limits'
import { Input, Switch, TextArea } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { CoverField } from './CoverField'
import { EventPreview } from './EventPreview'
import { sendsEnd } from './eventDraft'
import type { EventForm } from './useEventForm'

/** Name, times, description and cover, beside the card that members will see. */
export function DetailsStep({ form }: { form: EventForm }) {
  const { t } = useTranslation('events')
  // problems stays empty until a save or a refused step forward, so a fresh form shows no errors.
  // isLive locks only the start: the end of a running event can still be moved.
  const { draft, update, problems, isLive, zone } = form
  // The end field follows sendsEnd, not hasEnd: an EXTERNAL event shows it even with hasEnd false,
  // and so has no switch. For other types, switching off hides the field, but an end that the user
  // chose stays in the draft and returns with the switch.
  return (
    <div className="event-details">
      <div className="event-fields">
        <Input
          label={t('form.name')}
          placeholder={t('form.namePlaceholder')}
          maxLength={LIMITS.eventNameLength}
          autoFocus
          error={problems.name && t(`form.errors.${problems.name}`)}
          value={draft.name}
          onChange={(event) => update({ name: event.target.value })}
        />
        <div className="event-times">
          <Input
            type="datetime-local"
            label={t('form.start', { tz: zone })}
            disabled={isLive}
            error={problems.start && t(`form.errors.${problems.start}`)}
            value={draft.start}
            onChange={(event) => update({ start: event.target.value })}
          />
          {sendsEnd(draft) && (
            <Input
              type="datetime-local"
              label={t('form.end', { tz: zone })}
              error={problems.end && t(`form.errors.${problems.end}`)}
              value={draft.end}
              onChange={(event) => update({ end: event.target.value })}
            />
          )}
        </div>
        {draft.type !== 'EXTERNAL' && (
          <div className="event-switch">
            <div>
              <div className="qv-t-label">{t('form.hasEnd')}</div>
              <div className="qv-t-caption qv-c-3">{t('form.hasEndHelp')}</div>
            </div>
            <Switch checked={draft.hasEnd} label={t('form.hasEnd')} onCheckedChange={(hasEnd) => update({ hasEnd })} />
          </div>
        )}
        <TextArea
          label={t('form.description')}
          placeholder={t('form.descriptionPlaceholder')}
          rows={4}
          maxLength={LIMITS.eventDescriptionLength}
          counter
          value={draft.description}
          onChange={(event) => update({ description: event.target.value })}
        />
        <CoverField form={form} />
        <DialogError text={form.error} />
      </div>
      <EventPreview form={form} />
    </div>
  )
}
