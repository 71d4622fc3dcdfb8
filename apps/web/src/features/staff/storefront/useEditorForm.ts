import { useState } from 'react'
import { ApiError } from '../../../core/server/api'
import { useDraft } from '../../../shell/parts/draft'
import { fieldsOverNewest } from '../kit'

/** What an editor holds of a record that colleagues may be changing too; without a record, of a new one. */
export function useEditorForm<Thing, Form extends { enabled: boolean }>(
  record: Thing | null,
  formOf: (record: Thing | null) => Form,
) {
  const [start, setStart] = useState(() => formOf(record))
  const { value, changes, update, reset } = useDraft(start)
  const form = value ?? start
  return {
    form,
    change: update,
    /**
     * The form to save: what the person has left alone is as it stands in the record by now. Where a colleague has made
     * that public meanwhile, a price that was only a draft would be too: the form then shows so, and the person decides.
     */
    formOver(newest: Thing | null): Form {
      if (!newest) return form
      const now = formOf(newest)
      const edits = fieldsOverNewest(changes, start, now)
      const saved = { ...now, ...edits }
      if (saved.enabled && !form.enabled) {
        setStart(now)
        // What was changed and put back is no change to the newer record either.
        reset()
        update(edits)
        throw new ApiError(409, 'CONFLICT', '', { reason: 'PUBLIC_MEANWHILE' })
      }
      return saved
    },
  }
}
