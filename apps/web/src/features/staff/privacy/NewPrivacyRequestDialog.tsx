/*
 * Collects a request in a form and sends it with addPrivacyRequest. The fields share one state
 * object, into which each change is merged. Sending needs a name that is not blank, an email that
 * passes looksLikeEmail and a day no later than today. On saving, username and day are converted
 * for the request body, and the dialog closes once the write has gone through.
 */
import {
  PRIVACY_CHANNELS,
  PRIVACY_REQUEST_KINDS,
  type PrivacyChannel,
  type PrivacyRequestKind,
} from '@kelva/contract/staff/choices'
import { Input, SelectField, TextArea } from '@kelva/ui'
import { useState } from 'react'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { FIRST_DAY, useStaffI18n, useStaffSubmission, useStaffWrite } from '../kit'
import { ALL_REQUESTS, addPrivacyRequest } from './api'
import { arrivalOf, bareUsername, localDay, looksLikeEmail } from './fields'
import '../kit/staffGrids.css'

/** Records a request that came from outside the application. */
export function NewPrivacyRequestDialog({ onClose }: { onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // The whole save runs inside submit, which supplies the sending state and the error text shown
  // at the end of the form.
  const { isSending, error, submit } = useStaffSubmission()
  // Fixed when the dialog opens, so the default day and the latest accepted day stay the same
  // while it is open, even past midnight. It is compared with the field's value as a string, which
  // works because year-month-day strings sort by time.
  const [today] = useState(() => localDay(new Date()))
  // Without the casts, kind and channel would widen to string, and change would accept any text
  // for them.
  const [form, setForm] = useState({
    kind: 'ACCESS' as PrivacyRequestKind,
    channel: 'email' as PrivacyChannel,
    requesterName: '',
    requesterEmail: '',
    username: '',
    day: today,
    details: '',
  })
  // Merges into the current state, not into the form of this render, so two changes before the
  // next render both survive.
  const change = (fields: Partial<typeof form>) => setForm((current) => ({ ...current, ...fields }))
  // Date fields accept typed days after their `max`. Without a day, the time limit would start today.
  const isDay = form.day !== '' && form.day <= today

  const save = () =>
    submit(async () => {
      // Day and username are taken out because the body carries them in another shape; the other
      // fields pass through as typed.
      const { day, username, ...rest } = form
      const account = bareUsername(username)
      // An empty account adds no key at all, since spreading an empty string yields nothing. The
      // time given to arrivalOf is that of sending, not of opening.
      const body = { ...rest, ...(account && { username: account }), receivedAt: arrivalOf(day, new Date()) }
      await write(() => addPrivacyRequest(body), { done: t('privacy.created'), refresh: [ALL_REQUESTS] })
      // A rejected write skips this line, so the dialog stays open and keeps what was typed.
      onClose()
    })

  // If today is the 10th, a typed 11th blocks sending and shows the help text of the date field as
  // its error. A cleared day does the same.
  return (
    <FormDialog
      title={t('privacy.newTitle')}
      description={t('privacy.newHelp')}
      size="md"
      submitLabel={t('privacy.create')}
      canSubmit={form.requesterName.trim() !== '' && looksLikeEmail(form.requesterEmail) && isDay}
      isSending={isSending}
      onSubmit={save}
      onClose={onClose}
    >
      <div className="staff-pair">
        <SelectField
          label={t('privacy.kind')}
          value={form.kind}
          onChange={(event) => change({ kind: event.target.value as PrivacyRequestKind })}
        >
          {PRIVACY_REQUEST_KINDS.map((value) => (
            <option key={value} value={value}>
              {t(`privacy.kinds.${value}`)}
            </option>
          ))}
        </SelectField>
        <SelectField
          label={t('privacy.channel')}
          value={form.channel}
          onChange={(event) => change({ channel: event.target.value as PrivacyChannel })}
        >
          {PRIVACY_CHANNELS.map((value) => (
            <option key={value} value={value}>
              {t(`privacy.channels.${value}`)}
            </option>
          ))}
        </SelectField>
      </div>
      <Input
        label={t('privacy.requesterName')}
        maxLength={120}
        autoComplete="off"
        autoFocus
        value={form.requesterName}
        onChange={(event) => change({ requesterName: event.target.value })}
      />
      <Input
        type="email"
        label={t('privacy.requesterEmail')}
        maxLength={254}
        autoComplete="off"
        value={form.requesterEmail}
        onChange={(event) => change({ requesterEmail: event.target.value })}
      />
      <div className="staff-pair">
        <Input
          label={t('privacy.username')}
          help={t('privacy.usernameHelp')}
          maxLength={33}
          autoComplete="off"
          spellCheck={false}
          autoCapitalize="none"
          value={form.username}
          onChange={(event) => change({ username: event.target.value })}
        />
        <Input
          type="date"
          label={t('privacy.receivedAt')}
          help={t('privacy.receivedAtHelp')}
          error={!isDay && t('privacy.receivedAtHelp')}
          min={FIRST_DAY}
          max={today}
          value={form.day}
          onChange={(event) => change({ day: event.target.value })}
        />
      </div>
      <TextArea
        label={t('privacy.details')}
        rows={3}
        maxLength={2000}
        counter
        value={form.details}
        onChange={(event) => change({ details: event.target.value })}
      />
      <DialogError text={error} />
    </FormDialog>
  )
}
