/*
 * Draws a sample of the community from two sources: the card starts from the saved record, while
 * the texts, tags, category and links come from the unsaved draft. It keeps no state of its own,
 * so it follows the draft at each render. Descriptions that are blank after trimming give way to a
 * placeholder.
 */
import type { CommunityDetail } from '@kelva/contract/communities'
import { isCommunityCategory } from '@kelva/contract/tables'
import { CommunityCard } from '@kelva/ui'
import { summaryToCommunityView } from '../../../core/communities/communities'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import type { ProfileDraft } from './profileDraft'

/** The community as others will see it after saving. */
export function ProfilePreview({ detail, draft }: { detail: CommunityDetail; draft: ProfileDraft }) {
  const { t } = useCommunitySettingsI18n()
  const { description, longDescription, tags, category, links } = draft
  // Links without a visible label are left out, as there would be nothing to show for them.
  // Addresses are not looked at, so a labelled link with an invalid one still appears here.
  const named = links.filter(({ label }) => label.trim())
  return (
    <aside className="adm-preview" aria-label={t('profile.preview')}>
      <div className="qv-t-micro qv-c-3">{t('profile.preview')}</div>
      {/* A picture of cards: nothing in it can be pressed. */}
      <div className="adm-preview-cards" inert>
        <CommunityCard
          community={summaryToCommunityView(detail)}
          description={description.trim() || t('profile.previewNoDescription')}
          tags={tags}
        />
        <div className="adm-about">
          {category && (
            <div className="qv-t-label">{isCommunityCategory(category) ? t(`categories.${category}`) : category}</div>
          )}
          <p className="qv-t-sm qv-c-2">{longDescription.trim() || t('profile.previewNoLong')}</p>
          {named.length > 0 && (
            <div className="adm-about-links">
              {named.map(({ label }, index) => (
                <span key={index} className="qv-link">
                  {label}
                </span>
              ))}
            </div>
          )}
        </div>
      </div>
    </aside>
  )
}
