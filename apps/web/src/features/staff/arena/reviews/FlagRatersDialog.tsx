/*
 * Asks for a reason, requests the raters of a flag with it, and then shows them in place of the
 * reason dialog. The list lives in this component's state, so it is gone once the dialog is
 * unmounted and a new opening asks again.
 */
import type { FlagRater } from '@kelva/contract/staff/arena'
import { Modal } from '@kelva/ui'
import { useRef, useState } from 'react'
import { MISSING, ReasonConfirmDialog, StaffPersonChip, useStaffI18n, useSudo } from '../../kit'
import { revealRaters } from '../api'
import type { FlagDialogProps } from './ResolveFlagDialog'
import '../staffArena.css'

/** The people who complained, shown after a reason is given. The answer is stored only here. */
export function FlagRatersDialog({ flag, onClose }: FlagDialogProps) {
  const { t } = useStaffI18n()
  const { run } = useSudo()
  const [raters, setRaters] = useState<FlagRater[] | null>(null)
  // A ref and not state, because the onClose of the earlier render must see the change at once.
  const isAnswered = useRef(false)

  // Null means not asked yet. An empty array is truthy, so it passes on to the list and its empty
  // message.
  if (!raters) {
    return (
      <ReasonConfirmDialog
        title={t('arena.reviews.ratersTitle')}
        description={t('arena.reviews.ratersLead')}
        confirmLabel={t('arena.reviews.raters')}
        onConfirm={async (reason) => {
          // If this fails, isAnswered stays false and closing still reaches the parent.
          const answer = await run(() => revealRaters(flag.id, reason))
          isAnswered.current = true
          setRaters(answer.raters)
        }}
        // The reason dialog closes itself after the answer; the list follows it.
        onClose={() => isAnswered.current || onClose()}
      />
    )
  }
  return (
    <Modal open onOpenChange={(isOpen) => !isOpen && onClose()} size="md" title={t('arena.reviews.ratersTitle')}>
      {raters.length === 0 && <p className="qv-t-sm">{t('arena.reviews.ratersEmpty')}</p>}
      <div className="staff-arena-rows">
        {raters.map(({ sessionId, user, reasonCodes }) => (
          <StaffPersonChip key={`${sessionId} ${user.id}`} user={user} sub={reasonCodes.join(', ') || MISSING} />
        ))}
      </div>
    </Modal>
  )
}
