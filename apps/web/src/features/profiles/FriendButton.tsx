import type { User } from '@kelva/contract/records'
import { Button, type ButtonProps } from '@kelva/ui'
import { useOneAtATime } from '../../core/hooks/useOneAtATime'
import { useFriendActions } from '../../core/people/useFriendActions'
import { useI18nNamespace } from '../../core/texts/i18n'

interface FriendButtonProps extends Pick<ButtonProps, 'size'> {
  user: User
}

/** Asks for a friendship or answers one; nothing where there is nothing to ask. */
export function FriendButton({ user, size }: FriendButtonProps) {
  const { t } = useI18nNamespace('social')
  const { relationship, canBefriend, befriendLabel, befriend } = useFriendActions(user)
  const { isBusy, run } = useOneAtATime()
  if (relationship === 'PENDING_OUT') {
    return (
      // It keeps the focus of whoever has just asked.
      <Button size={size} variant="secondary" icon="clock" state="disabled" aria-disabled>
        {t('card.requestSent')}
      </Button>
    )
  }
  if (!canBefriend) return null
  return (
    <Button size={size} variant="secondary" icon="friends" loading={isBusy} onClick={() => run(befriend)}>
      {befriendLabel}
    </Button>
  )
}
