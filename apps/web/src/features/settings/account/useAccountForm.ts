import type { User } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { maskEmail, useStreamerMode } from '../../../core/account/streamerMode'
import { apiErrorField, apiErrorText } from '../../../core/server/errorTexts'
import { useDraft } from '../../../shell/parts/draft'
import { useDirtyFlag } from '../../../shell/parts/unsaved'
import { type AccountNames, accountChanges, validateAccountFields } from './accountChanges'
import { changeEmail, changeUsername } from './api'

type Field = keyof AccountNames

export type AccountForm = ReturnType<typeof useAccountForm>

/** The edits of the user name and the e-mail address, which are saved together after the password has been entered. */
export function useAccountForm(me: User) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  const isStreaming = useStreamerMode()
  const { username, email } = me
  const base = useMemo(() => ({ username, email: email ?? '' }), [username, email])
  const { value = base, changes: edits, update, reset } = useDraft<AccountNames>(base, me.id)
  const [editing, setEditing] = useState<readonly Field[]>([])
  const [error, setError] = useState<string | null>(null)

  const changes = accountChanges(base, edits)
  const problems = validateAccountFields(value)
  const isDirty = Object.keys(changes).length > 0
  useDirtyFlag(isDirty)

  function discard() {
    reset()
    setEditing([])
    setError(null)
  }

  async function save(password: string) {
    try {
      if (changes.username) await changeUsername(changes.username, password)
      if (changes.email) {
        await changeEmail(changes.email, password)
        const address = isStreaming ? maskEmail(changes.email, true) : changes.email
        toast({ tone: 'info', title: t('account.emailPending', { email: address }) })
      }
    } catch (failure) {
      const field = apiErrorField(failure)
      if (field !== 'username' && field !== 'email') throw failure
      return setError(apiErrorText(failure))
    }
    if (changes.username) toast({ id: 'user-settings-saved', tone: 'success', title: t('saved') })
    discard()
  }

  return {
    value,
    problems,
    isDirty,
    canSave: isDirty && Object.keys(problems).length === 0,
    /** Why the server refused one of the fields. */
    error,
    isEditing: (field: Field) => editing.includes(field),
    edit: (field: Field) => setEditing((fields) => [...fields, field]),
    change(field: Field, text: string) {
      setError(null)
      update({ [field]: text })
    },
    discard,
    /** Rejects when the problem is the password or the connection, and not a field. */
    save,
  }
}
