import { useState } from 'react'
import { ApiError } from '../../../core/server/api'
import { changedToo, overNewest } from '../kit'

/** What an editor holds of a record that colleagues may be changing too; without a record, of a new one. */
export function useEditorForm<Thing, Form extends { enabled: boolean }>(
  record: Thing | null,
  formOf: (record: Thing | null) => Form,
) {
  const [{ start, form }, setState] = useState(() => {
    const start = formOf(record)
    return { start, form: start }
  })
  return {
    form,
    change: (edits: Partial<Form>) => setState((current) => ({ ...current, form: { ...current.form, ...edits } })),
    /**
     * The form to save: what the person has left alone is as it stands in the record by now. Where a colleague has changed
     * the same, or made the record public, as which a price that was only a draft would be public too, the form shows so
     * first, and the person decides.
     */
    formOver(newest: Thing | null): Form {
      if (!newest) return form
      const now = formOf(newest)
      const { value, isContested } = overNewest(form, start, now)
      const isPublicNow = value.enabled && !form.enabled
      if (!isContested && !isPublicNow) return value
      setState({ start: now, form: value })
      throw isPublicNow ? new ApiError(409, 'CONFLICT', '', { reason: 'PUBLIC_MEANWHILE' }) : changedToo()
    },
  }
}
