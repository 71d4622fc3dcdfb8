/*
 * Turns a feed item into a translated sentence, with the text key chosen by its kind and by which
 * details it has.
 */
import type { HomeFeedItem } from '@kelva/contract/home'
import { useTranslation } from 'react-i18next'
import { TaggedText } from '../../core/texts/TaggedText'

/** Some kinds have another text when a detail is missing. */
function textKey({ kind, detail, channel, community }: HomeFeedItem): string {
  if (kind === 'stream_start') return detail ? kind : 'stream_start_plain'
  // Both parts are needed: a `reply` with a channel but no community becomes `reply_dm`.
  if (kind === 'mention' || kind === 'reply') return channel && community ? kind : `${kind}_dm`
  return kind
}

/** The activity in one sentence. */
export function HomeFeedText({ item }: { item: HomeFeedItem }) {
  const { t } = useTranslation('home')
  // `minutes` is passed on only for `event_starting`, as `count`, with 0 if it is missing.
  const { actor, channel, community, event, detail, minutes } = item
  return (
    <TaggedText
      t={t}
      i18nKey={`feed.${textKey(item)}`}
      values={{
        name: actor?.displayName,
        channel: channel?.name,
        community: community?.name,
        event: event?.name,
        detail,
        ...(item.kind === 'event_starting' && { count: minutes ?? 0 }),
      }}
      components={{ b: <b /> }}
    />
  )
}
