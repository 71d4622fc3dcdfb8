/*
 * Renders the list entry of one provider, with a form to add or change the connection and a dialog
 * to remove it. The connection comes from the parent, and neither the form nor the dialog hands a
 * new one back: both write through the api functions, which update the cached list, and the card
 * follows when its prop changes. Its own state says only which of the two is open.
 */
import type { ConnectionProvider } from '@kelva/contract/connections'
import { Badge, Button, claimFocus, connectionIcon, Icon, useConnectionLabel, useToast, webLink } from '@kelva/ui'
import { useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { apiErrorText } from '../../../core/server/errorTexts'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { type ProfileConnection, removeConnection } from './api'
import { ConnectionForm } from './ConnectionForm'

interface ConnectionCardProps {
  provider: ConnectionProvider
  /**
   * Undefined while there is no entry for this provider; the card then offers to add one and has
   * no button for removal.
   */
  connection: ProfileConnection | undefined
}

/** One service: its entry on the profile, and the form that changes it. */
export function ConnectionCard({ provider, connection }: ConnectionCardProps) {
  const { t } = useTranslation('settings')
  const service = useConnectionLabel()(provider)
  // Both buttons are described by the service name, since their own texts are the same on
  // different cards.
  const nameId = useId()
  // Null while the form is open, because the button is unmounted then.
  const formButton = useRef<HTMLButtonElement>(null)
  // 'never' and 'closed' both show the buttons, but only 'closed' lets the main one take the
  // focus. With a plain boolean, the cards would ask for the focus as soon as the list appears.
  const [form, setForm] = useState<'never' | 'open' | 'closed'>('never')
  // Independent of the connection: the dialog stays mounted until it calls onClose, even when the
  // removal has already taken the connection out of the props.
  const [isRemoving, setIsRemoving] = useState(false)
  return (
    <li className="connections-card" data-provider={provider}>
      <div className="connections-head">
        <Icon name={connectionIcon(provider)} size={20} />
        <div className="connections-text">
          <div className="connections-name">
            <span id={nameId} className="qv-t-label">
              {service}
            </span>
            {connection && <Badge>{t(connection.verified ? 'connections.verified' : 'connections.unverified')}</Badge>}
            {connection && !connection.showOnProfile && <Badge tone="outline">{t('connections.hidden')}</Badge>}
          </div>
          <div className="qv-t-sm qv-c-3 qv-truncate">
            {connection ? <Handle connection={connection} /> : t('connections.notConnected')}
          </div>
        </div>
        {form !== 'open' && (
          <div className="connections-actions">
            <Button
              ref={formButton}
              size="sm"
              variant={connection ? 'secondary' : 'primary'}
              icon={connection ? 'edit' : 'plus'}
              aria-describedby={nameId}
              // The form replaces the button, which gets the focus back when the form closes.
              autoFocus={form === 'closed'}
              onClick={() => setForm('open')}
            >
              {t(connection ? 'connections.edit' : 'connections.add')}
            </Button>
            {connection && (
              <Button size="sm" variant="danger-ghost" aria-describedby={nameId} onClick={() => setIsRemoving(true)}>
                {t('connections.remove')}
              </Button>
            )}
          </div>
        )}
      </div>
      {form === 'open' && (
        <ConnectionForm
          provider={provider}
          service={service}
          connection={connection}
          onClose={() => setForm('closed')}
        />
      )}
      {isRemoving && (
        <RemovalDialog
          provider={provider}
          service={service}
          // The button that opened the question disappears with the connection.
          onRemoved={() => formButton.current && claimFocus(formButton.current)}
          onClose={() => setIsRemoving(false)}
        />
      )}
    </li>
  )
}

function Handle({ connection: { handle, url } }: { connection: ProfileConnection }) {
  const link = webLink(url)
  // When webLink yields nothing for the stored address, the handle is shown as plain text.
  if (!link) return handle
  return (
    <a className="qv-link" href={link} target="_blank" rel="noopener noreferrer">
      {handle}
    </a>
  )
}

interface RemovalDialogProps {
  provider: ConnectionProvider
  service: string
  /**
   * Called only after a successful removal.
   */
  onRemoved: () => void
  onClose: () => void
}

function RemovalDialog({ provider, service, onRemoved, onClose }: RemovalDialogProps) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()

  async function remove() {
    // A rejection skips the toast and the move of the focus, and goes on to AsyncConfirmDialog,
    // which gets apiErrorText for the wording.
    await removeConnection(provider)
    // The id contains the provider, so removals of two services, such as connection-github and
    // connection-website, do not share one.
    toast({ id: `connection-${provider}`, tone: 'success', title: t('connections.removed', { service }) })
    onRemoved()
  }

  return (
    <AsyncConfirmDialog
      title={t('connections.removeTitle', { service })}
      description={t('connections.removeBody')}
      confirmLabel={t('connections.remove')}
      destructive
      errorText={apiErrorText}
      onConfirm={remove}
      onClose={onClose}
    />
  )
}
