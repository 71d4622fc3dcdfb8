/*
 * Shows who has recently joined a community as a stack of avatars, with a button that greets them
 * all in one message. Members and the weekly count come from the loaded home page, while the
 * viewer's id and posting permission come from the gateway store. The button is offered only if
 * somebody other than the viewer is new, the community has a system channel and the viewer may
 * write there. Its done state lives in the button, so it lasts as long as the button stays
 * mounted.
 */
import type { Snowflake, User } from '@kelva/contract/records'
import { AvatarStack, Button } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { selectHasChannelPermission } from '../../../../core/realtime/permissions'
import { useGatewayStore } from '../../../../core/realtime/store'
import { toBasicPersonView } from '../../../../core/realtime/views'
import { useAction } from '../../../../shell/parts/useAction'
import { postMessage } from '../api'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'

/**
 * Limits the avatars and the mentions alike. The viewer counts among the avatars but is left out
 * of the mentions.
 */
const SHOWN = 5

export function NewMembersSection({ home }: HomeSectionProps) {
  const { t } = useTranslation('community')
  const ownId = useGatewayStore((state) => state.me?.id)
  const channelId = home.community.systemChannelId
  // Without a system channel the answer is false and no permission is looked up.
  const canGreet = useGatewayStore(
    (state) => channelId !== null && selectHasChannelPermission(state, channelId, 'SEND_MESSAGES'),
  )
  const { newMembers, stats } = home
  // Nobody greets themselves: if the viewer is the only new member, this list is empty and the
  // button is left out.
  const others = newMembers.map(({ user }) => user).filter(({ id }) => id !== ownId)
  return (
    <HomeSectionFrame
      title={t('home.newMembers')}
      sub={stats.newMembersThisWeek > 0 && t('home.thisWeek', { count: stats.newMembersThisWeek })}
      emptyText={t('home.noNewMembers')}
    >
      {newMembers.length > 0 && (
        <div className="chome-newcomers">
          <AvatarStack
            people={newMembers.map(({ user, nickname }) => toBasicPersonView(user, nickname))}
            size={30}
            max={SHOWN}
          />
          {others.length > 0 && canGreet && channelId && <GreetButton channelId={channelId} people={others} />}
        </div>
      )}
    </HomeSectionFrame>
  )
}

/** Welcomes the new members in the community's own channel, once. */
function GreetButton({ channelId, people }: { channelId: Snowflake; people: readonly User[] }) {
  const { t } = useTranslation('community')
  // Pass `true`: the same people must not be greeted twice after a visit to another page.
  const { isBusy, run } = useAction(undefined, true)
  const [isDone, setIsDone] = useState(false)

  function greet() {
    const mentions = people.slice(0, SHOWN).map(({ id }) => `<@${id}>`)
    const text = t('home.welcomeMessage', { mentions: mentions.join(' ') })
    return run((nonce) => postMessage(channelId, text, nonce), {
      asked: text,
      done: () => {
        setIsDone(true)
        return t('home.welcomeSent')
      },
    })
  }
  return (
    <Button
      size="sm"
      variant={isDone ? 'accent-soft' : 'secondary'}
      icon={isDone ? 'check' : 'emoji'}
      loading={isBusy}
      disabled={isDone}
      onClick={greet}
    >
      {t(isDone ? 'home.welcomed' : 'home.sayWelcome')}
    </Button>
  )
}
