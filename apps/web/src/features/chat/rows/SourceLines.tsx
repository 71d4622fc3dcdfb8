/*
 * Two small lines that tell where a message comes from: the channel of a published announcement,
 * and the moment of a film. Each is a button when it can lead somewhere and plain content
 * otherwise, depending on the gateway store for the channel and on a context for the player.
 */
import { Icon } from '@kelva/ui'
import { useContext } from 'react'
import { useNavigate } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { MediaStampContext } from '../view/chatActions'
import type { CrosspostSource } from './authors'

/** The source of a published announcement. */
export function CrosspostSourceLine({ source }: { source: CrosspostSource }) {
  const { t } = useI18nNamespace('chat')
  const navigate = useNavigate()
  // Both names travel with the source itself, so the line can be written even for a channel that
  // the store does not hold.
  const { communityId, channelId, messageId, communityName, channelName } = source
  // Only a channel in the store becomes a link. The selector returns a boolean, so other changes
  // to the channel do not render the line again.
  const isKnown = useGatewayStore((state) => state.channels[channelId] !== undefined)
  const text = t('announce.source', { community: communityName, channel: channelName })
  return (
    <div className="chat-source">
      <Icon name="announcement" size={14} />
      {isKnown ? (
        <button
          type="button"
          className="qv-link"
          onClick={() => navigate(`/c/${communityId}/${channelId}/${messageId}`)}
        >
          {text}
        </button>
      ) : (
        text
      )}
    </div>
  )
}

/** The moment of the film at which a message was written; beside the player it seeks there. */
export function FilmStamp({ ms }: { ms: number }) {
  const { t } = useI18nNamespace('chat')
  // Without a value in the context there is nothing to seek, and the time becomes a span with the
  // label as its title.
  const stamp = useContext(MediaStampContext)
  const time = formatPlaybackTime(ms)
  const label = t('filmStamp.label', { time })
  // Built once for both forms, so the button and the plain time look alike inside.
  const content = (
    <>
      <Icon name="film" size={12} />
      {time}
    </>
  )
  return (
    <div className="chat-film-stamp">
      {stamp ? (
        <button type="button" className="qv-ts chat-film-ts" aria-label={label} onClick={() => stamp.openStamp(ms)}>
          {content}
        </button>
      ) : (
        <span title={label}>{content}</span>
      )}
    </div>
  )
}
