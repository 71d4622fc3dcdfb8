import { useState } from 'react'
import { ApiError } from '../../../core/server/api'
import { changedToo, overNewest } from '../kit'

/** The form of an editor for a record that colleagues may change too, or for a new record. */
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
     * The form to save: unchanged fields get the record's newest values. If a colleague has changed the same fields, or
     * published the record and with it a draft price, the form shows that first, and the person decides.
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
