/*
 * Collects a request for access to a private conversation, found either by a message or by a
 * channel and a time. The channel belongs to the parent, since the conversation list can fill it
 * in too; the other fields are kept here. On each render toGrantRequest turns both into a request
 * or nothing, and only a complete one can be sent. After a success the fields and the list of
 * grants are brought up to date.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, Input, TextArea } from '@kelva/ui'
import { type FormEvent, type Ref, useState } from 'react'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { FIRST_DAY, StaffPanel, useStaffI18n, useStaffSubmission, useStaffWrite } from '../kit'
import { requestAccess, staffContentKeys } from './api'
import { GRANT_FORM_DEFAULTS, type GrantForm, toGrantRequest } from './grantRequest'
import '../kit/staffGrids.css'

interface GrantRequestFormProps {
  /**
   * Used for the first render only; a later change of this prop does not touch the field.
   */
  initialMessageId: Snowflake
  /** The list of an account's conversations sets it too. */
  channelId: Snowflake
  channelField: Ref<HTMLInputElement>
  onChannel: (channelId: Snowflake) => void
}

/**
 * Also removes spaces inside a pasted id: "12 34" becomes "1234".
 */
const withoutSpaces = (text: string) => text.replace(/\s/g, '')

export function GrantRequestForm({ initialMessageId, channelId, channelField, onChannel }: GrantRequestFormProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const { isSending, error, submit } = useStaffSubmission()
  const [form, setForm] = useState({ ...GRANT_FORM_DEFAULTS, messageId: initialMessageId })
  const change = (fields: Partial<GrantForm>) => setForm((current) => ({ ...current, ...fields }))
  // The channel of the parent is put in last, so it wins over one in the form state. Without a
  // result the button is disabled and onSubmit stops.
  const request = toGrantRequest({ ...form, channelId })
  // A message takes precedence: channel and time are locked while its field is filled, but keep
  // their values.
  const hasMessage = form.messageId !== ''

  function onSubmit(event: FormEvent) {
    event.preventDefault()
    if (!request) return
    void submit(async () => {
      // The request always waits for a second person, and has its own text for that.
      const send = async () => void (await requestAccess(request))
      // Awaited before the fields are reset, so a failed request leaves everything typed in place
      // for another try.
      await write(send, { done: t('content.grants.requested'), refresh: [staffContentKeys.grants] })
      setForm(GRANT_FORM_DEFAULTS)
      // The reset above does not reach the channel, which the parent holds.
      onChannel('')
    })
  }

  // Shared by the two id fields that live in the form state. The channel has its own input,
  // because it reports to the parent and needs the ref.
  const idField = (name: 'messageId' | 'reportId', help: string) => (
    <Input
      label={t(`content.grants.${name}`)}
      help={t(`content.grants.${help}`)}
      inputMode="numeric"
      maxLength={20}
      value={form[name]}
      disabled={isSending}
      onChange={(event) => change({ [name]: withoutSpaces(event.target.value) })}
    />
  )

  return (
    <StaffPanel title={t('content.grants.requestTitle')}>
      <form className="staff-grant-form" autoComplete="off" onSubmit={onSubmit}>
        {idField('messageId', 'messageIdHelp')}
        <div className="staff-pair">
          <Input
            ref={channelField}
            label={t('content.grants.channelId')}
            inputMode="numeric"
            maxLength={20}
            value={channelId}
            disabled={hasMessage || isSending}
            onChange={(event) => onChannel(withoutSpaces(event.target.value))}
          />
          <Input
            type="datetime-local"
            label={t('content.grants.at')}
            help={t('content.grants.atHelp')}
            min={`${FIRST_DAY}T00:00`}
            value={form.at}
            disabled={hasMessage || isSending}
            onChange={(event) => change({ at: event.target.value })}
          />
        </div>
        <div className="staff-pair">
          {idField('reportId', 'basisHelp')}
          <Input
            label={t('content.grants.legalReference')}
            help={t('content.grants.basisHelp')}
            maxLength={200}
            value={form.legalReference}
            disabled={isSending}
            onChange={(event) => change({ legalReference: event.target.value })}
          />
        </div>
        <TextArea
          label={t('content.grants.reason')}
          help={t('content.grants.reasonHelp')}
          rows={3}
          maxLength={500}
          counter
          value={form.reason}
          disabled={isSending}
          onChange={(event) => change({ reason: event.target.value })}
        />
        <DialogError text={error} />
        <div className="staff-search-foot">
          <Button type="submit" icon="lock" disabled={!request} loading={isSending}>
            {t('content.grants.request')}
          </Button>
          <span className="qv-t-caption qv-c-3">{t('content.grants.twoPerson')}</span>
        </div>
      </form>
    </StaffPanel>
  )
}
