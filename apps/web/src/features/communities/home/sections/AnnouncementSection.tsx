/*
 * Shows the announcement of the home data as a short news item with a picture, author, title and
 * clamped text. The message text first becomes preview text and is then split into title and body,
 * so both parts come from the same prepared string. The button leads to the message in its
 * channel.
 */
import { joinFacts } from '@kelva/shared/writingDirection'
import { Avatar, Button, Cover } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { usePreviewText } from '../../../../core/people/usePreviewText'
import { toBasicPersonView } from '../../../../core/realtime/views'
import { formatRelativeTime, useNow } from '../../../../core/texts/format'
import { useLanguage } from '../../../../core/texts/i18n'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'
import { splitAnnouncement } from './splitAnnouncement'

export function AnnouncementSection({ home, communityId }: HomeSectionProps) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  const language = useLanguage()
  const now = useNow()
  const { announcement } = home
  // Hooks must run in the same order on each render, so this one comes before the early return and
  // takes an empty text when there is no announcement.
  const text = usePreviewText(announcement?.message.text ?? '', communityId)
  if (!announcement) return <HomeSectionFrame title={t('home.announcement')} emptyText={t('home.noAnnouncement')} />

  const { channel, message, attachments } = announcement
  // Either part can be empty: a long first paragraph leaves no title, and a single short line
  // leaves no body. Each is drawn only if it has text, and the article's label falls back to the
  // section title.
  const { title, body } = splitAnnouncement(text)
  // Takes the first image in attachment order. Spoilers are passed over, because the page would
  // show them uncovered.
  const picture = attachments.find(({ contentType, spoiler }) => contentType.startsWith('image/') && !spoiler)
  const when = formatRelativeTime(new Date(message.createdAt), now, language)
  return (
    <HomeSectionFrame
      title={t('home.announcement')}
      sub={joinFacts(`#${channel.name}`, when)}
      emptyText={t('home.noAnnouncement')}
    >
      <article className="chome-news" aria-label={title || t('home.announcement')}>
        {picture && (
          <div className="chome-news-picture">
            <Cover image={{ src: picture.url, art: picture.art ?? null }} seed={9} alt={picture.filename} />
          </div>
        )}
        <div className="chome-news-text">
          <div className="chome-news-author">
            <Avatar person={message.author && toBasicPersonView(message.author)} size={24} decorative />
            <span className="qv-t-sm qv-c-2 qv-truncate">{message.authorName ?? message.author?.displayName}</span>
          </div>
          {title && <h3 className="qv-t-h3">{title}</h3>}
          {body && <p className="qv-t-sm qv-c-2 chome-clamp3">{body}</p>}
          <Button
            variant="secondary"
            size="sm"
            iconRight="chevron-right"
            onClick={() => navigate(`/c/${communityId}/${channel.id}/${message.id}`)}
          >
            {t('home.readMore')}
          </Button>
        </div>
      </article>
    </HomeSectionFrame>
  )
}
