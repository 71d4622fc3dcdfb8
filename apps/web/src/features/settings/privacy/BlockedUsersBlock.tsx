/*
 * Lists the blocked users and lets the user unblock them. The list is derived from the
 * relationships in the gateway store, not fetched here. Unblocking sends a request but changes
 * nothing locally; the row goes when the store changes, so the list cannot show an unblocking that
 * the server refused.
 */
import type { User } from '@kelva/contract/records'
import { Avatar, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useShallow } from 'zustand/react/shallow'
import { usePerson } from '../../../core/people/usePerson'
import { useGatewayStore } from '../../../core/realtime/store'
import { api, path } from '../../../core/server/api'
import { apiErrorText } from '../../../core/server/errorTexts'
import { useAction } from '../../../shell/parts/useAction'
import { SettingsBlock } from '../../../shell/settingsKit'
import './blocked.css'

export function BlockedUsersBlock() {
  const { t } = useTranslation('settings')
  // The selector builds a new array on each run. useShallow compares the elements and returns the
  // earlier array when they are the same users, so unrelated store changes do not render the list
  // again. Of one friend and one blocked user, just the second is kept.
  const blocked = useGatewayStore(
    useShallow((state) =>
      Object.values(state.relationships)
        .filter(({ type }) => type === 'BLOCKED')
        .map(({ user }) => user),
    ),
  )
  return (
    <SettingsBlock id="us-blocked" title={t('privacy.blockedTitle')} description={t('privacy.blockedHelp')}>
      {blocked.length === 0 ? (
        <p className="qv-t-sm qv-c-3 us-blocked-none">{t('privacy.blockedEmpty')}</p>
      ) : (
        <ul className="us-blocked" aria-label={t('privacy.blockedTitle')}>
          {blocked.map((user) => (
            <BlockedUser key={user.id} user={user} />
          ))}
        </ul>
      )}
    </SettingsBlock>
  )
}

function BlockedUser({ user }: { user: User }) {
  const { t } = useTranslation('settings')
  const person = usePerson(user)
  // A failed request is turned into a message by apiErrorText, and the row stays so that the user
  // can try again.
  const { isBusy, run } = useAction(apiErrorText)
  // The row disappears when the gateway reports the unblocking.
  const unblock = () =>
    run(() => api.delete(path`/users/@me/relationships/${user.id}`), {
      done: t('privacy.unblocked', { name: user.displayName }),
    })

  // The buttons share the same visible text, so their accessible label adds the display name to
  // tell the rows apart.
  return (
    <li>
      <Avatar person={person} size={32} decorative />
      <span className="us-blocked-names">
        <span className="qv-t-label qv-truncate">{user.displayName}</span>
        <span className="qv-t-caption qv-c-3 qv-truncate">@{user.username}</span>
      </span>
      <Button
        variant="secondary"
        size="sm"
        loading={isBusy}
        aria-label={`${t('privacy.unblock')}: ${user.displayName}`}
        onClick={unblock}
      >
        {t('privacy.unblock')}
      </Button>
    </li>
  )
}
