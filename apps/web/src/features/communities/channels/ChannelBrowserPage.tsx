/*
 * Lists a community's channels by group, with a search field and a switch on each row that shows
 * or hides the channel. The channel tree comes from the gateway store, while the hidden ids come
 * from a separate query, and rows appear once that query has data. A switch calls setChannelHidden
 * with the query client and keeps no state of its own, so its position follows the hidden ids.
 */
import type { Channel, Snowflake } from '@kelva/contract/records'
import { Button, EmptyState, Icon, Input, Skeleton, Switch, Topbar, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate, useParams } from 'react-router'
import { channelIcon } from '../../../core/communities/channelIcons'
import { useChannelFollows } from '../../../core/communities/communities'
import { selectChannelTree } from '../../../core/realtime/channels'
import { isPrivateChannel } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { NotificationBell } from '../../../shell/NotificationBell'
import { MissingCommunity } from '../MissingCommunity'
import { setChannelHidden } from './api'
import { channelGroups } from './channelGroups'
import './channels.css'

/** All channels of a community, where the user chooses which ones the sidebar shows. */
export function ChannelBrowserPage() {
  // A missing parameter becomes an empty id, which takes the same path as an unknown community.
  const { communityId = '' } = useParams()
  // Selects the name alone, so other changes to the community do not render the page again.
  const name = useGatewayStore((state) => state.communities[communityId]?.name)
  // The check sits in a component of its own so that the hooks of ChannelBrowser run only for a
  // known community. Comparing with undefined lets a community with an empty name through.
  if (name === undefined) return <MissingCommunity />
  return <ChannelBrowser communityId={communityId} communityName={name} />
}

function ChannelBrowser({ communityId, communityName }: { communityId: Snowflake; communityName: string }) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  const [text, setText] = useState('')
  const tree = useGatewayStore((state) => selectChannelTree(state, communityId))
  // The search text goes into the grouping, so the groups, the counts and the empty state below
  // all follow what is typed.
  const groups = useMemo(() => channelGroups(tree, text), [tree, text])
  const { data: follows } = useChannelFollows(communityId)
  // While follows is undefined the set is empty and every channel would look followed; the counts
  // and rows therefore wait for follows.
  const hidden = useMemo(() => new Set(follows?.hiddenChannelIds), [follows])
  // Flattened for counting only; it holds the channels that match the search, not the whole
  // community.
  const listed = groups.flatMap((group) => group.channels)
  // Counted from the listed channels rather than by subtracting the size of hidden, which may
  // include ids that the search left out. With 8 listed and 3 of those hidden, this is 5.
  const followed = listed.filter(({ id }) => !hidden.has(id)).length

  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('browser.title')}>
      <Topbar
        icon="list"
        title={t('browser.title')}
        description={t('browser.subtitle', { name: communityName })}
        actions={<NotificationBell />}
      />
      <div className="ch-page">
        <div className="ch-page-inner">
          <div className="ch-browse-head">
            <Input
              type="search"
              icon="search"
              aria-label={t('browser.search')}
              placeholder={t('browser.search')}
              value={text}
              onChange={(event) => setText(event.target.value)}
            />
            <span role="status" className="qv-t-sm qv-c-3">
              {follows && t('browser.counts', { count: listed.length, total: listed.length, followed })}
            </span>
          </div>
          {!follows && (
            <div className="ch-browse-loading" aria-busy="true">
              {Array.from({ length: 6 }, (_, index) => (
                <Skeleton key={index} h={56} r={12} />
              ))}
            </div>
          )}
          {follows &&
            groups.map((group) => {
              // Channels outside a category come in a group without a name and get a general
              // heading, which also labels the section.
              const title = group.name ?? t('browser.noCategory')
              return (
                <section key={group.id} className="ch-browse-group" aria-label={title}>
                  <h2 className="qv-t-label qv-c-3">{title}</h2>
                  {group.channels.map((channel) => (
                    <BrowserRow
                      key={channel.id}
                      channel={channel}
                      communityId={communityId}
                      isHidden={hidden.has(channel.id)}
                    />
                  ))}
                </section>
              )
            })}
          {follows && groups.length === 0 && <EmptyState kind="no-search-results" size={120} />}
          <div className="ch-browse-foot">
            <Button variant="ghost" icon="home" onClick={() => navigate(`/c/${communityId}`)}>
              {t('browser.backHome')}
            </Button>
          </div>
        </div>
      </div>
    </main>
  )
}

/**
 * Shows one channel with its link and switch. The text under the name is the topic, or the label
 * of the channel's type if the topic is empty or missing.
 */
function BrowserRow({
  channel,
  communityId,
  isHidden,
}: {
  channel: Channel
  communityId: Snowflake
  isHidden: boolean
}) {
  const { t } = useTranslation('community')
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const { id, name, type, topic } = channel

  // The switch speaks of following while the request speaks of hiding, hence the negation:
  // switching off passes false here and true to setChannelHidden. The catch turns a failed request
  // into a toast instead of an unhandled rejection, and the toast's id contains the channel id, so
  // failures of different channels have different ids.
  const follow = (isFollowed: boolean) => {
    setChannelHidden(queryClient, communityId, id, !isFollowed).catch((error) =>
      toast({ id: `follow-${id}`, tone: 'error', title: errorText(error) }),
    )
  }
  return (
    <div className="ch-browse-row">
      <Icon name={isPrivateChannel(channel) ? 'private-channel' : channelIcon(type)} size={20} />
      <Link to={`/c/${communityId}/${id}`} className="ch-browse-name">
        <span className="qv-t-label qv-truncate">{name}</span>
        <span className="qv-t-caption qv-c-3 qv-truncate">{topic || t(`channelTypes.${type}.label`)}</span>
      </Link>
      <span className="qv-t-caption qv-c-3">{t(isHidden ? 'browser.hidden' : 'browser.following')}</span>
      <Switch checked={!isHidden} label={t('browser.toggle', { name })} onCheckedChange={follow} />
    </div>
  )
}
