import type { User } from '@kelva/contract/records'
import { Button, type ButtonProps } from '@kelva/ui'
import { useOneAtATime } from '../../core/hooks/useOneAtATime'
import { useFriendActions } from '../../core/people/useFriendActions'
import { useI18nNamespace } from '../../core/texts/i18n'

interface FriendButtonProps extends Pick<ButtonProps, 'size'> {
  user: User
}

/** Sends or answers a friend request; nothing when neither is possible. */
export function FriendButton({ user, size }: FriendButtonProps) {
  const { t } = useI18nNamespace('social')
  const { relationship, canBefriend, befriendLabel, befriend } = useFriendActions(user)
  const { isBusy, run } = useOneAtATime()
  if (relationship === 'PENDING_OUT') {
    return (
      // Disabled this way, the button keeps the focus after the request.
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
