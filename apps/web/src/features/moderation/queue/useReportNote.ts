import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useUnsentText } from '../../../shell/parts/useUnsentText'
import { readStaffReport, updateReport } from '../api'
import { useModerationI18n } from '../parts/texts'
import { sentResolution } from './ResolutionField'

/** The note for other moderators. It waits until the report is closed, whichever action does that. */
export function useReportNote(reportId: Snowflake | null) {
  const { t } = useModerationI18n()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const cache = useQueryClient()
  const [note, setNote] = useUnsentText(`resolution ${reportId}`)

  /** For actions that close the report, but take no note. They are done already, so a failure is no reason to repeat them. */
  async function addNote(): Promise<void> {
    if (!reportId || !note.trim()) return
    try {
      // A colleague may have closed the report a moment earlier, with a note of their own.
      const { resolution } = await readStaffReport(cache, reportId)
      await updateReport(cache, reportId, sentResolution(resolution ? `${resolution}\n${note}` : note))
      setNote('')
    } catch (error) {
      toast({ tone: 'error', title: errorText(error), sub: t('resolution.note', { note }) })
    }
  }
  return { note, setNote, addNote }
}
