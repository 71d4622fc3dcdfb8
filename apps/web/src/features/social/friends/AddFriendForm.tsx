/*
 * Shows the form that sends a friend request by username, with a hint below it. The form reports
 * its result here, and this component hands it back for display.
 */
import { EmptyState, usedKeyboardLast } from '@kelva/ui'
import { useState } from 'react'
import { type FriendRequestResult, requestFriendship } from '../../../core/people/friendRequests'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { FriendRequestForm } from '../../../shell/parts/FriendRequestForm'

/** People who move along the tabs by keyboard must keep the focus there. */
const isWalkingTabs = () => usedKeyboardLast() && document.activeElement?.getAttribute('role') === 'tab'

/** Finds a friend by their username. */
export function AddFriendForm() {
  const { t } = useI18nNamespace('social')
  const [result, setResult] = useState<FriendRequestResult>()
  // Decided once, at the first render, because the focus can move afterwards. Someone who reached
  // the tab with the keyboard stays on it; after a click on the tab the field takes the focus.
  const [takesFocus] = useState(() => !isWalkingTabs())
  return (
    <div className="friends-add">
      <h2 className="qv-t-h2">{t('add.title')}</h2>
      <p className="qv-t-sm qv-c-2">{t('add.body')}</p>
      <FriendRequestForm
        placeholder={t('add.placeholder')}
        submitLabel={t('add.send')}
        autoFocus={takesFocus}
        result={result}
        onResult={setResult}
        request={requestFriendship}
      />
      <EmptyState
        kind="no-friends"
        size={130}
        headingLevel={3}
        title={t('add.hintTitle')}
        description={t('add.hintBody')}
      />
    </div>
  )
}
