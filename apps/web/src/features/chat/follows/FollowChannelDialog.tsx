/*
 * Lets the user pick one channel and makes it a follower of the source. The candidates come from
 * the gateway store, and the followers from the server tell which of them are taken; both meet in
 * the render, where the selection is derived anew each time. Confirming posts the selected id, and
 * the done callback closes the dialog and returns the success text.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, EmptyState, Modal, RadioGroup } from '@kelva/ui'
import { useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useGatewayStore } from '../../../core/realtime/store'
import { useAction } from '../../../shell/parts/useAction'
import { fetchFollowers, followChannel } from './api'
import { followTargets } from './followTargets'

interface FollowChannelDialogProps {
  sourceId: Snowflake
  sourceName: string
  onClose: () => void
}

/** Chooses the channel in which the announcements of another one will arrive. */
export function FollowChannelDialog({ sourceId, sourceName, onClose }: FollowChannelDialogProps) {
  const { t } = useTranslation('chat')
  const { isBusy, run } = useAction(t('announce.followFailed'))
  const targets = useFollowTargets(sourceId)
  const following = useFollowers(sourceId)
  const [choice, setChoice] = useState<Snowflake | null>(null)
  const open = targets.filter(({ id }) => !following.has(id))
  // The choice is looked up among the open targets, so one that proves to be taken once the
  // followers arrive gives way to the main channel, then to the first open one. With 12, 13 (main)
  // and 14 and no choice, 13 is selected; if 13 follows already, 12 is. When all are taken it is
  // undefined, which disables the confirm button.
  const selected = open.find(({ id }) => id === choice) ?? open.find(({ isMain }) => isMain) ?? open[0]

  function confirm() {
    if (!selected) return
    const { id, name } = selected
    // Asks the server again, because the loaded set dates from the opening of the dialog.
    const findFollower = async () =>
      (await fetchFollowers(sourceId)).followers.find(({ channelId }) => channelId === id)
    void run<unknown>(() => followChannel(sourceId, id), {
      asked: id,
      find: findFollower,
      done() {
        onClose()
        return t('announce.followDone', { source: sourceName, target: name })
      },
    })
  }

  const hasTargets = targets.length > 0
  return (
    <Modal
      open
      onOpenChange={onClose}
      size="sm"
      title={t('announce.followTitle', { name: sourceName })}
      description={t('announce.followBody')}
      dismissable={!isBusy}
      footer={
        hasTargets ? (
          <>
            <Button variant="ghost" disabled={isBusy} onClick={onClose}>
              {t('announce.cancel')}
            </Button>
            <Button loading={isBusy} disabled={!selected} onClick={confirm}>
              {t('announce.followConfirm')}
            </Button>
          </>
        ) : (
          <Button variant="secondary" onClick={onClose}>
            {t('announce.close')}
          </Button>
        )
      }
    >
      {hasTargets ? (
        <RadioGroup
          label={t('announce.followTarget')}
          value={selected?.id}
          onValueChange={setChoice}
          options={targets.map(({ id, name, communityName }) => ({
            value: id,
            label: `#${name}`,
            disabled: following.has(id),
            description: following.has(id)
              ? t('announce.alreadyFollowing', { community: communityName })
              : communityName,
          }))}
        />
      ) : (
        <EmptyState
          kind="no-permission"
          size={96}
          headingLevel={3}
          title={t('announce.noTargetsTitle')}
          description={t('announce.noTargets')}
        />
      )}
    </Modal>
  )
}

/**
 * The three subscriptions only trigger a new computation; followTargets itself reads the whole
 * state.
 */
function useFollowTargets(sourceId: Snowflake) {
  const channels = useGatewayStore((state) => state.channels)
  const communities = useGatewayStore((state) => state.communities)
  const roles = useGatewayStore((state) => state.roles)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what the targets are read from
  return useMemo(() => followTargets(useGatewayStore.getState(), sourceId), [sourceId, channels, communities, roles])
}

/** The channels that follow already. Without an answer all can be chosen, and the server refuses what it must. */
function useFollowers(sourceId: Snowflake): ReadonlySet<Snowflake> {
  const [following, setFollowing] = useState<ReadonlySet<Snowflake>>(new Set())
  useEffect(() => {
    // Cleared on closing or on a change of source, so a late answer cannot replace the followers
    // of the current source.
    let isShown = true
    fetchFollowers(sourceId).then(
      ({ followers }) => isShown && setFollowing(new Set(followers.map(({ channelId }) => channelId))),
      () => {},
    )
    return () => {
      isShown = false
    }
  }, [sourceId])
  return following
}
