/*
 * Collects a reason and optional details in local state and sends them as one report on the salon.
 * Whether it is open is the parent's state, which it changes through onOpenChange after sending or
 * on cancelling.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, Modal, Segmented, TextArea } from '@kelva/ui'
import { useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi, type SalonReport } from '../api'
import './reportDialog.css'

/**
 * The satisfies clause makes the compiler refuse a reason that the API does not know; it does not
 * demand that every known reason is listed.
 */
const REASONS = ['copyright', 'other'] as const satisfies readonly SalonReport['reason'][]
const DETAILS_MAX = 1000

interface SalonReportDialogProps {
  salonId: Snowflake
  open: boolean
  onOpenChange: (open: boolean) => void
}

/** Reports a salon to the platform's team. Mount it only while it is open, so that each report begins empty. */
export function SalonReportDialog({ salonId, open, onOpenChange }: SalonReportDialogProps) {
  const { t } = useI18nNamespace('cinema')
  const [reason, setReason] = useState<SalonReport['reason']>('copyright')
  const [details, setDetails] = useState('')
  const { isBusy, run } = useAction(t('report.failed'))
  // Both the check of the button and the request use the trimmed text, so details of three spaces
  // count as empty.
  const text = details.trim()

  const send = () =>
    run(() => cinemaApi.report(salonId, { reason, details: text }), {
      done() {
        onOpenChange(false)
        return t('report.sent')
      },
    })

  return (
    <Modal
      open={open}
      onOpenChange={onOpenChange}
      size="sm"
      title={t('report.title')}
      description={t('report.lead')}
      dismissable={!isBusy}
      footer={
        <>
          <Button variant="ghost" disabled={isBusy} onClick={() => onOpenChange(false)}>
            {t('open.cancel')}
          </Button>
          <Button
            variant="danger"
            icon="report"
            loading={isBusy}
            disabled={reason === 'other' && !text}
            onClick={() => void send()}
          >
            {t('report.send')}
          </Button>
        </>
      }
    >
      <div className="cin-report">
        <Segmented
          label={t('report.reason')}
          value={reason}
          onValueChange={setReason}
          options={REASONS.map((value) => ({ value, label: t(`report.reasons.${value}`) }))}
        />
        <TextArea
          label={t('report.details')}
          placeholder={t(reason === 'copyright' ? 'report.detailsCopyright' : 'report.detailsOther')}
          maxLength={DETAILS_MAX}
          counter
          rows={4}
          value={details}
          onChange={(event) => setDetails(event.target.value)}
        />
        <p className="cin-report-note">{t('report.private')}</p>
      </div>
    </Modal>
  )
}
