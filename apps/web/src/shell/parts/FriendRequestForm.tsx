import { Button, Input, joinClassNames } from '@kelva/ui/index'
import { type FormEvent, useState } from 'react'
import { useSessionStore } from '../../core/account/session'
import { type FriendRequestResult, hasReachedFriend } from '../../core/people/friendRequests'
import { parseUsernameInput } from '../../core/people/relationships'
import { useI18nNamespace, useLanguage } from '../../core/texts/i18n'
import './friendRequestForm.css'

/** A username and the sign before it. */
const USERNAME_FIELD_LENGTH = 33

interface FriendRequestFormProps {
  placeholder: string
  submitLabel: string
  autoFocus?: boolean
  result: FriendRequestResult | undefined
  onResult: (result: FriendRequestResult | undefined) => void
  request: (username: string) => Promise<FriendRequestResult>
}

/** Asks somebody for their friendship by username, and tells below the field what became of it. */
export function FriendRequestForm(props: FriendRequestFormProps) {
  const { placeholder, submitLabel, autoFocus, result, onResult, request } = props
  const { t } = useI18nNamespace('social')
  const language = useLanguage()
  const [text, setText] = useState('')
  const [isSending, setIsSending] = useState(false)
  const tone = result && (hasReachedFriend(result) ? 'is-ok' : 'is-error')

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (isSending) return
    const name = parseUsernameInput(text)
    if (!name) return onResult({ outcome: 'invalid', name: text.trim() })
    if (name === useSessionStore.getState().me?.username.toLowerCase()) return onResult({ outcome: 'self', name })
    setIsSending(true)
    const answer = await request(name)
    onResult(answer)
    // The next name may have been begun meanwhile.
    if (hasReachedFriend(answer)) setText((current) => (current === text ? '' : current))
    setIsSending(false)
  }

  return (
    <form className={joinClassNames('friends-add-form', tone)} onSubmit={submit}>
      <Input
        label={t('add.label')}
        placeholder={placeholder}
        autoFocus={autoFocus}
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
        maxLength={USERNAME_FIELD_LENGTH}
        value={text}
        onChange={(event) => {
          setText(event.target.value)
          onResult(undefined)
        }}
        trailing={
          <Button type="submit" size="sm" loading={isSending} disabled={text.trim() === ''}>
            {submitLabel}
          </Button>
        }
      />
      {result && (
        <p className={joinClassNames('friends-add-msg', tone)} role={tone === 'is-ok' ? 'status' : 'alert'}>
          {(language === 'tr' && result.complaint) || t(`add.outcome.${result.outcome}`, { name: result.name })}
        </p>
      )}
    </form>
  )
}
