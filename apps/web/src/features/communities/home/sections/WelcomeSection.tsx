/*
 * Shows the welcome text of a community as rich text, or the empty text while the page is being
 * edited.
 */
import { useTranslation } from 'react-i18next'
import { RichText } from '../../../chat'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'

/** Only people who can write a welcome text see that there is none. */
export function WelcomeSection({ communityId, editing, welcomeText }: HomeSectionProps) {
  const { t } = useTranslation('community')
  // Spaces and line breaks alone count as no text.
  const hasText = welcomeText.trim() !== ''
  // Visitors get no section at all, not even its heading.
  if (!hasText && !editing) return null
  return (
    <HomeSectionFrame title={t('home.welcome')} emptyText={t('home.noWelcome')}>
      {hasText && (
        <div className="chome-welcome">
          <RichText content={welcomeText} communityId={communityId} />
        </div>
      )}
    </HomeSectionFrame>
  )
}
