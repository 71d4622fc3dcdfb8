/*
 * Requests a check of the audit log on a click and keeps its answer in local state, from which the
 * banner is drawn. The submission hook supplies the loading state and the error text, so an error
 * can stand beside an older result.
 */
import type { AuditVerifyResult } from '@kelva/contract/staff/governance'
import { Banner, Button } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { formatStaffNumber, useStaffI18n, useStaffSubmission } from '../kit'
import { verifyAuditChain } from './api'
import './audit.css'

/** Lets the server check the whole log. The last result is shown until the next one. */
export function AuditChainVerify() {
  const { t, lang } = useStaffI18n()
  const queryClient = useQueryClient()
  const { isSending, error, submit } = useStaffSubmission()
  const [result, setResult] = useState<AuditVerifyResult | null>(null)

  const verify = () =>
    submit(async () => {
      // A failed request throws here, which skips both the new result and the refresh. The refresh
      // matches by the start of the key, so differently filtered lists are covered, and it is not
      // awaited.
      setResult(await verifyAuditChain())
      // The check itself has added an entry.
      void queryClient.invalidateQueries({ queryKey: ['staff', 'audit'] })
    })

  return (
    <div className="staff-audit-verify">
      <Button variant="secondary" icon="shield" loading={isSending} onClick={verify}>
        {t('audit.verify')}
      </Button>
      <DialogError text={error} />
      {result && (
        <Banner tone={result.ok ? 'accent' : 'danger'} icon={result.ok ? 'check' : 'warning'}>
          {result.ok
            ? t('audit.intact', { value: formatStaffNumber(result.checked, lang) })
            : t('audit.broken', { seq: result.brokenAt })}
        </Banner>
      )}
    </div>
  )
}
