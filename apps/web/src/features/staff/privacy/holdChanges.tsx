/** Legal holds: keeping an account's data for an authority, and ending that. */

import type { Snowflake } from '@kelva/contract/records'
import { Button, Input } from '@kelva/ui'
import { useState } from 'react'
import { ReasonConfirmDialog, staffQueryKeys, useLastingDialog, useStaffI18n, useStaffWrite } from '../kit'
import { placeHold, releaseHold } from './api'
import { bareUsername } from './fields'

const TEXT_MIN = 2

export function PlaceHoldDialog({ onClose }: { onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const [typedName, setTypedName] = useState('')
  const [typedReference, setTypedReference] = useState('')
  const username = bareUsername(typedName)
  const reference = typedReference.trim()
  return (
    <ReasonConfirmDialog
      title={t('privacy.holdNewTitle')}
      description={t('privacy.holdNewHelp')}
      confirmLabel={t('privacy.holdPlace')}
      canConfirm={username.length >= TEXT_MIN && reference.length >= TEXT_MIN}
      onConfirm={(reason) =>
        write(() => placeHold({ username, reference, reason }), {
          done: t('privacy.holdPlaced'),
          // Every page of an account shows whether it has a hold.
          refresh: [staffQueryKeys.holds, ['staff', 'user']],
        })
      }
      onClose={onClose}
    >
      <Input
        label={t('privacy.username')}
        maxLength={33}
        autoComplete="off"
        spellCheck={false}
        autoCapitalize="none"
        autoFocus
        value={typedName}
        onChange={(event) => setTypedName(event.target.value)}
      />
      <Input
        label={t('privacy.reference')}
        help={t('privacy.referenceHelp')}
        maxLength={200}
        autoComplete="off"
        value={typedReference}
        onChange={(event) => setTypedReference(event.target.value)}
      />
    </ReasonConfirmDialog>
  )
}

interface ReleaseHoldProps {
  id: Snowflake
  /** The name of the account. */
  name: string
}

export function ReleaseHoldButton(hold: ReleaseHoldProps) {
  const { t } = useStaffI18n()
  const openDialog = useLastingDialog()
  return (
    <Button
      size="sm"
      variant="secondary"
      onClick={() => openDialog((close) => <ReleaseHoldDialog {...hold} onClose={close} />)}
    >
      {t('privacy.holdRelease')}
    </Button>
  )
}

/** Asks a second person to end a hold. */
function ReleaseHoldDialog({ id, name, onClose }: ReleaseHoldProps & { onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  return (
    <ReasonConfirmDialog
      title={t('privacy.holdReleaseTitle', { name })}
      description={t('privacy.holdReleaseHelp')}
      confirmLabel={t('users.requestApproval')}
      destructive
      onConfirm={(reason) =>
        write(() => releaseHold(id, reason), {
          done: t('approvals.requestedToast'),
          refresh: [staffQueryKeys.holds],
        })
      }
      onClose={onClose}
    />
  )
}
