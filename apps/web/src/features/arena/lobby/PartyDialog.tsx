import type { ArenaGame } from '@kelva/contract/arena'
import type { Snowflake, User } from '@kelva/contract/records'
import { Avatar, Button, Modal, Switch } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useId, useState } from 'react'
import { useRelatedPeople } from '../../../core/people/useRelatedPeople'
import { toBasicPersonView } from '../../../core/realtime/views'
import { arenaKeys, partyApi } from '../api'
import { useArenaText } from '../arenaText'
import { useArenaAction } from '../refusals'

/** The user, and one place that stays free for somebody new. */
const PLACES_KEPT = 2

interface PartyDialogProps {
  game: ArenaGame
  onClose: () => void
}

/** Asks friends to look for a team together. */
export function PartyDialog({ game, onClose }: PartyDialogProps) {
  const { t } = useArenaText()
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const { relationships, users } = useRelatedPeople()
  const [chosen, setChosen] = useState<readonly Snowflake[]>([])
  const friends = Object.values(relationships)
    .filter(({ type }) => type === 'FRIEND')
    .map(({ user }) => users[user.id] ?? user)
  const max = Math.max(0, ...game.teamSizes.map((size) => size - PLACES_KEPT))

  const send = () =>
    run(() => partyApi.create(game.id, [...chosen]), {
      done() {
        void queryClient.invalidateQueries({ queryKey: arenaKeys.queue })
        onClose()
        return t('party.sent')
      },
    })

  return (
    <Modal
      open
      size="sm"
      title={t('party.dialogTitle')}
      description={t('party.dialogLead', { max })}
      onOpenChange={onClose}
      footer={
        <Button loading={isBusy} disabled={chosen.length === 0} onClick={() => void send()}>
          {t('party.send')}
        </Button>
      }
    >
      {friends.length === 0 && <p className="arena-field-help">{t('session.guestNone')}</p>}
      <ul className="arena-friends">
        {friends.map((friend) => {
          const isChosen = chosen.includes(friend.id)
          return (
            <FriendRow
              key={friend.id}
              friend={friend}
              isChosen={isChosen}
              disabled={!isChosen && chosen.length >= max}
              onChange={(checked) =>
                setChosen((current) =>
                  checked ? [...current, friend.id] : current.filter((other) => other !== friend.id),
                )
              }
            />
          )
        })}
      </ul>
    </Modal>
  )
}

interface FriendRowProps {
  friend: User
  isChosen: boolean
  disabled: boolean
  onChange: (chosen: boolean) => void
}

function FriendRow({ friend, isChosen, disabled, onChange }: FriendRowProps) {
  const { displayName, username } = friend
  const switchId = useId()
  return (
    <li>
      <label htmlFor={switchId}>
        <Avatar person={toBasicPersonView(friend)} size={32} decorative />
        <span className="arena-friend-text">
          <b className="qv-truncate">{displayName}</b>
          <span className="qv-truncate">{`@${username}`}</span>
        </span>
        <Switch id={switchId} label={displayName} checked={isChosen} disabled={disabled} onCheckedChange={onChange} />
      </label>
    </li>
  )
}
