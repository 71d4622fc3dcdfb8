/*
 * Edits the handle, the address and the visibility of one connection, and saves them in one
 * request. The state holds only the fields that the user has touched; the others are derived from
 * the stored connection on each render, so that the inputs, the check and the request body share
 * the same values. A successful save shows a toast and closes the form, while cancelling closes it
 * without a request.
 */
import type { ConnectionProvider } from '@kelva/contract/connections'
import { Button, Input, Switch, useToast } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { apiErrorText } from '../../../core/server/errorTexts'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { SettingRow } from '../../../shell/settingsKit'
import { type ProfileConnection, saveConnection } from './api'
import { type ConnectionFormValues, checkConnectionDraft, connectionBody, storedAddress } from './connectionDraft'

/**
 * Stops the typing before the schema would refuse the handle: checkConnectionDraft reports 65
 * characters as handleRequired.
 */
const HANDLE_MAX = 64

interface ConnectionFormProps {
  provider: ConnectionProvider
  service: string
  /**
   * Undefined when a connection is added: both texts then start empty, and the entry is shown on
   * the profile.
   */
  connection: ProfileConnection | undefined
  onClose: () => void
}

export function ConnectionForm({ provider, service, connection, onClose }: ConnectionFormProps) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  // A missing key means untouched. A field that the user has emptied stays empty, since the
  // defaults below replace only undefined.
  const [edits, setEdits] = useState<Partial<ConnectionFormValues>>({})
  const { handle = connection?.handle ?? '', showOnProfile = connection?.showOnProfile ?? true } = edits
  const { url = connection ? storedAddress(connection, handle) : '' } = edits
  const values = { handle, url, showOnProfile }
  const { isSending, error, submit } = useSubmission(apiErrorText)
  // Holds one problem at a time, the handle first: a wrong address is not reported until the
  // handle passes.
  const problem = checkConnectionDraft(provider, values)
  const change = (more: Partial<ConnectionFormValues>) => setEdits((current) => ({ ...current, ...more }))

  function save(event: FormEvent) {
    event.preventDefault()
    if (problem) return
    // The steps run in order, so a rejected save reaches neither the toast nor onClose, and the
    // form stays open with what was typed.
    void submit(async () => {
      await saveConnection(provider, connectionBody(values))
      toast({ id: 'user-settings-saved', tone: 'success', title: t('saved') })
      onClose()
    })
  }

  return (
    <form noValidate className="connections-form" aria-label={t('connections.formLabel', { service })} onSubmit={save}>
      <Input
        autoFocus
        label={t('connections.handle')}
        maxLength={HANDLE_MAX}
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
        readOnly={isSending}
        value={values.handle}
        error={values.handle !== '' && problem === 'handleRequired' && t('connections.handleRequired')}
        onChange={(event) => change({ handle: event.target.value })}
      />
      <Input
        type="url"
        label={t('connections.url')}
        placeholder={t(`connections.urlPlaceholder.${provider}`)}
        help={t('connections.urlHelp')}
        autoComplete="off"
        spellCheck={false}
        readOnly={isSending}
        value={values.url}
        error={
          problem === 'urlInvalid' &&
          t(provider === 'website' ? 'connections.urlInvalidWebsite' : 'connections.urlInvalid', { service })
        }
        onChange={(event) => change({ url: event.target.value })}
      />
      <SettingRow
        label={t('connections.showOnProfile')}
        control={
          <Switch
            label={t('connections.showOnProfile')}
            checked={values.showOnProfile}
            disabled={isSending}
            onCheckedChange={(isShown) => change({ showOnProfile: isShown })}
          />
        }
      />
      <DialogError text={error} />
      <div className="connections-buttons">
        <Button variant="ghost" disabled={isSending} onClick={onClose}>
          {t('common:actions.cancel')}
        </Button>
        <Button type="submit" loading={isSending} disabled={problem !== undefined}>
          {t('common:actions.save')}
        </Button>
      </div>
    </form>
  )
}
