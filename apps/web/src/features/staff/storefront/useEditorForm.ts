import { useState } from 'react'
import { useDraft } from '../../../shell/settingsKit'
import { fieldsOverNewest } from '../kit'

/** What an editor holds of a record that colleagues may be changing too; without a record, of a new one. */
export function useEditorForm<Thing, Form extends object>(
  record: Thing | null,
  formOf: (record: Thing | null) => Form,
) {
  const [start] = useState(() => formOf(record))
  const { value, changes, update } = useDraft(start)
  const form = value ?? start
  return {
    form,
    change: update,
    /** The form to save: what the person has left alone is as it stands in the record by now. */
    formOver(newest: Thing | null): Form {
      if (!newest) return form
      const now = formOf(newest)
      return { ...now, ...fieldsOverNewest(changes, start, now) }
    },
  }
}
