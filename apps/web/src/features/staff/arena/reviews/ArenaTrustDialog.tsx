/*
 * Shows the trust figures of a flagged player and lets staff lift a restriction. Two dialogs take
 * turns: the figures come first, and the lift button replaces them with a dialog that asks for a
 * reason. Closing that one leads back to the figures, and closing the figures calls the parent's
 * onClose.
 */
import { Button, Modal } from '@kelva/ui'
import { useState } from 'react'
import { MISSING, ReasonConfirmDialog, StaffData, useStaffI18n, useStaffWrite } from '../../kit'
import { liftRestriction, staffArenaKeys, useArenaUserTrust } from '../api'
import type { FlagDialogProps } from './ResolveFlagDialog'
import '../staffArena.css'

/** A player's ratings by others, and the button that lifts a restriction. */
export function ArenaTrustDialog({ flag: { user }, onClose }: FlagDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const query = useArenaUserTrust(user.id)
  const [isLifting, setIsLifting] = useState(false)
  // This return has to stay below the hooks, which must run in the same order in both views.
  if (isLifting) {
    return (
      <ReasonConfirmDialog
        title={t('arena.reviews.liftTitle')}
        confirmLabel={t('arena.reviews.lift')}
        onConfirm={(reason) =>
          write(() => liftRestriction(user.id, reason), { done: null, refresh: [staffArenaKeys.all] })
        }
        onClose={() => setIsLifting(false)}
      />
    )
  }
  // The lift button appears just when the loaded data has a restriction. A score of 0 is shown as
  // it is; null gives the placeholder.
  return (
    <Modal
      open
      onOpenChange={(isOpen) => !isOpen && onClose()}
      size="md"
      title={t('arena.reviews.trustTitle', { name: user.displayName })}
    >
      <StaffData query={query} rows={2}>
        {({ score, countedRatings, sessions, ratingsReceived, ratingsGiven, restriction }) => (
          <div className="staff-arena-rows">
            <p className="qv-t-sm">
              {t('arena.reviews.trustFacts', {
                score: score ?? MISSING,
                counted: countedRatings,
                sessions,
                received: ratingsReceived,
                given: ratingsGiven,
              })}
            </p>
            {restriction && (
              <div>
                <Button variant="secondary" onClick={() => setIsLifting(true)}>
                  {t('arena.reviews.lift')}
                </Button>
              </div>
            )}
          </div>
        )}
      </StaffData>
    </Modal>
  )
}
