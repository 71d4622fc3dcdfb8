/*
 * Asks for a reason and a restriction, then sends both with the flag's id to resolveFlag. It also
 * defines the props that the other flag dialogs share, so a change to them affects all three.
 */
import type { ArenaReviewFlag } from '@kelva/contract/staff/arena'
import { REVIEW_FLAG_RESTRICTIONS, type ReviewFlagRestriction } from '@kelva/contract/staff/choices'
import { Segmented } from '@kelva/ui'
import { useState } from 'react'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../../kit'
import { resolveFlag, staffArenaKeys } from '../api'

export interface FlagDialogProps {
  flag: ArenaReviewFlag
  onClose: () => void
}

/** Ends a review and, if necessary, excludes the player from the arena. */
export function ResolveFlagDialog({ flag, onClose }: FlagDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // Starts with no restriction, so excluding a player takes a deliberate choice.
  const [restrict, setRestrict] = useState<ReviewFlagRestriction>('none')
  // The dialog is marked destructive as soon as a restriction is chosen, and loses the mark when
  // the choice returns to "none".
  return (
    <ReasonConfirmDialog
      title={t('arena.reviews.resolveTitle')}
      description={t('arena.reviews.resolveLead')}
      confirmLabel={t('arena.reviews.resolve')}
      destructive={restrict !== 'none'}
      isOnce
      onConfirm={(reason) =>
        // A restriction is also shown in the player's trust and in the overview.
        write(() => resolveFlag(flag.id, restrict, reason), { done: null, refresh: [staffArenaKeys.all] })
      }
      onClose={onClose}
    >
      <Segmented
        label={t('arena.reviews.resolveTitle')}
        value={restrict}
        options={REVIEW_FLAG_RESTRICTIONS.map((value) => ({ value, label: t(`arena.reviews.restrict.${value}`) }))}
        onValueChange={setRestrict}
      />
    </ReasonConfirmDialog>
  )
}
