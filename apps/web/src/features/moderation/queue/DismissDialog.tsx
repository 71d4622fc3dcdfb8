/*
 * Asks for confirmation and an optional note, then closes a report as dismissed. The note starts
 * from the draft kept for that report, is edited locally, and is sent together with the status.
 */
import type { Report } from '@kelva/contract/moderation'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { updateReport } from '../api'
import { useModerationI18n } from '../parts/texts'
import { ResolutionField, sentResolution } from './ResolutionField'
import { useReportNote } from './useReportNote'

interface DismissDialogProps {
  report: Report
  onDismissed: () => void
  onClose: () => void
}

export function DismissDialog({ report, onDismissed, onClose }: DismissDialogProps) {
  const { t } = useModerationI18n()
  const { toast } = useToast()
  const cache = useQueryClient()
  // It may have been begun on the report's page.
  const begun = useReportNote(report.id)
  // The draft is read only for the first render. Later typing stays in this dialog, so closing it
  // without confirming leaves the stored draft as it was.
  const [note, setNote] = useState(begun.note)
  return (
    <AsyncConfirmDialog
      title={t('dismiss.title')}
      description={t('dismiss.description')}
      confirmLabel={t('dismiss.confirm')}
      onConfirm={async () => {
        // The rest waits for the update: if it fails, the draft is kept and neither the toast nor
        // `onDismissed` follows.
        await updateReport(cache, report.id, { status: 'DISMISSED', ...sentResolution(note) })
        begun.setNote('')
        toast({ tone: 'success', title: t('dismiss.done') })
        onDismissed()
      }}
      onClose={onClose}
    >
      <ResolutionField value={note} onChange={setNote} />
    </AsyncConfirmDialog>
  )
}
