/*
 * Offers two ways to close an account, deactivation and deletion, each behind a ProofDialog. A
 * button selects the dialog, and the proof collected there goes to the function built by leave,
 * which sends the request, shows a farewell and then decides whether to end the local session.
 * Failures are shown as a toast instead of in the fields of the dialog.
 */
import { Button, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../../core/account/session'
import { leaveWithAccount } from '../../../core/account/signOut'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { apiErrorText } from '../../../core/server/errorTexts'
import { SettingRow, SettingsBlock } from '../../../shell/settingsKit'
import { deactivateAccount, deleteAccount, type Proof } from './api'
import { ProofDialog } from './ProofDialog'

/** One id for both: after leaving, an earlier notice about a wrong password must disappear. */
const TOAST = 'account-leaving'

/** Closing the account: for a while, or for good. */
export function DangerZone({ withCode }: { withCode: boolean }) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  // Called after the request has been answered. If it returns false, the local sign-out still runs
  // when the store reports 'anonymous', but not otherwise.
  const isShown = useIsShown()
  // Null means that no dialog is open; one value for both keeps them from being open together.
  const [leaving, setLeaving] = useState<'deactivate' | 'delete' | null>(null)

  // The first call fixes the request and the farewell text during rendering; the returned function
  // is what ProofDialog calls with the proof. A rejected request skips the toast and the sign-out,
  // and the dialog stays open.
  const leave = (request: (proof: Proof) => Promise<void>, farewell: string) => async (proof: Proof) => {
    // Read before the request, because the store may hold another user or none when the answer
    // arrives. The sign-out needs the account that was closed.
    const { me } = useSessionStore.getState()
    await request(proof)
    toast({ id: TOAST, tone: 'info', title: t(farewell) })
    // The server has ended every session. A user who signed in again before this answer has a new one, which stays.
    if (isShown() || useSessionStore.getState().status === 'anonymous') leaveWithAccount(me?.id)
  }
  const dialog = {
    destructive: true,
    withCode,
    // Since this handler is given, ProofDialog does not rethrow the failure, and its fields show
    // no error.
    onFailure: (failure: unknown) => void toast({ id: TOAST, tone: 'error', title: apiErrorText(failure) }),
    onClose: () => setLeaving(null),
  }

  return (
    <SettingsBlock id="us-account-danger" title={t('account.danger')}>
      <SettingRow
        label={t('account.deactivate')}
        description={t('account.deactivateBody')}
        control={
          <Button variant="secondary" onClick={() => setLeaving('deactivate')}>
            {t('account.deactivateAction')}
          </Button>
        }
      />
      <SettingRow
        label={t('account.deleteAccount')}
        description={
          <>
            {t('account.deleteBody')}
            <ul className="account-consequences">
              <li>{t('account.graceRestore')}</li>
              <li>{t('account.graceMessages')}</li>
              <li>{t('account.graceOwner')}</li>
            </ul>
          </>
        }
        control={
          <Button variant="danger-ghost" onClick={() => setLeaving('delete')}>
            {t('account.deleteAccount')}
          </Button>
        }
      />
      {leaving === 'deactivate' && (
        <ProofDialog
          {...dialog}
          title={t('account.deactivateTitle')}
          description={t('account.deactivateDialogBody')}
          submitLabel={t('account.deactivateConfirm')}
          onProof={leave(deactivateAccount, 'account.deactivated')}
        >
          <p className="account-step">{t('account.deactivateComeBack')}</p>
        </ProofDialog>
      )}
      {leaving === 'delete' && (
        <ProofDialog
          {...dialog}
          title={t('account.deleteAccount')}
          description={t('account.deleteBody')}
          submitLabel={t('account.deleteConfirm')}
          onProof={leave(deleteAccount, 'account.deleteScheduled')}
        />
      )}
    </SettingsBlock>
  )
}
