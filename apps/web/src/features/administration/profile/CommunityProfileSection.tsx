/*
 * Edits the public profile of a community as one draft and shows a preview of it next to the form.
 * The loaded detail is turned into a base draft, the blocks for texts, tags, category and links
 * each report their part through `update`, and the preview reads the same draft, so it follows
 * unsaved edits. Saving goes through `buildProfilePatch` and is held back while a link has a fault
 * or a list is too long.
 */
import type { CommunityDetail } from '@kelva/contract/communities'
import { LIMITS } from '@kelva/contract/limits'
import { COMMUNITY_CATEGORIES, isCommunityCategory } from '@kelva/contract/tables'
import { SelectField, TextArea } from '@kelva/ui'
import { useMemo } from 'react'
import { useCommunityDetail } from '../../../core/communities/communities'
import { mergeLists } from '../../../shell/parts/edits'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { UnsavedBar } from '../../../shell/parts/UnsavedBar'
import { LoadedData, SettingsBlock, SettingsSectionLink, useCommunityDraftForm } from '../../../shell/settingsKit'
import type { SectionProps } from '../sections'
import { LinksBlock } from './LinksBlock'
import { ProfilePreview } from './ProfilePreview'
import { buildProfilePatch, checkCommunityLink, toProfileDraft } from './profileDraft'
import { TagsBlock } from './TagsBlock'
import './profile.css'

/**
 * Tags and links are lists that several people may edit at once, so they are merged as lists
 * instead of one version replacing the other. The remaining fields have no merge of their own
 * here.
 */
const MERGES = { tags: mergeLists<string>, links: mergeLists<CommunityDetail['links'][number]> }

/** How a community presents itself to people who do not know it yet. */
export function CommunityProfileSection({ communityId }: SectionProps) {
  return (
    <LoadedData query={useCommunityDetail(communityId)} rows={6}>
      {(detail) => <ProfileForm detail={detail} />}
    </LoadedData>
  )
}

/**
 * Separate from the section because its hooks need a loaded detail, which `LoadedData` hands over.
 */
function ProfileForm({ detail }: { detail: CommunityDetail }) {
  const { t } = useCommunitySettingsI18n()
  // Keeps the same base object until the detail changes, so that typing, which redraws the form,
  // does not give it a new base each time.
  const base = useMemo(() => toProfileDraft(detail), [detail])
  const form = useCommunityDraftForm(detail.id, base, buildProfilePatch, MERGES)
  // Until the form has a value of its own, the fields and the preview show the base.
  const { value = base, update } = form
  const { description, longDescription, tags, category, links } = value

  // Others may have added some in the meantime.
  const isWithinLimits = tags.length <= LIMITS.communityTags && links.length <= LIMITS.communityLinks
  // `checkCommunityLink` returns an object with an entry per fault, so an empty object means that
  // the link is fine. A draft without links passes, because `every` is true for an empty list.
  const areLinksSound = links.every((link) => Object.keys(checkCommunityLink(link)).length === 0)
  // A stored category that is not in the known list gets an option of its own, with a dash if it
  // is empty. Without it the select would show the first known category although the draft holds
  // another value. The option disappears as soon as a known category is chosen.
  return (
    <div className="adm-profile-frame">
      <div className="adm-profile">
        <div className="adm-profile-form">
          <p className="qv-t-body qv-c-2 adm-profile-lead">
            {t('profile.lead')}{' '}
            <SettingsSectionLink communityId={detail.id} section="overview" className="qv-link">
              {t('profile.imagesLink')}
            </SettingsSectionLink>
          </p>
          <SettingsBlock id="profile-description" title={t('profile.descriptionTitle')}>
            <TextArea
              label={t('profile.shortDescription')}
              help={t('profile.shortDescriptionHelp')}
              rows={2}
              counter
              maxLength={LIMITS.communityDescription}
              value={description}
              onChange={(event) => update({ description: event.target.value })}
            />
            <TextArea
              label={t('profile.longDescription')}
              help={t('profile.longDescriptionHelp')}
              rows={6}
              counter
              maxLength={LIMITS.communityLongDescription}
              value={longDescription}
              onChange={(event) => update({ longDescription: event.target.value })}
            />
          </SettingsBlock>
          <TagsBlock tags={tags} onChange={(next) => update({ tags: next })} />
          <SettingsBlock id="profile-category" title={t('profile.categoryTitle')}>
            <SelectField
              label={t('profile.category')}
              value={category}
              onChange={(event) => update({ category: event.target.value })}
            >
              {!isCommunityCategory(category) && <option value={category}>{category || '—'}</option>}
              {COMMUNITY_CATEGORIES.map((id) => (
                <option key={id} value={id}>
                  {t(`categories.${id}`)}
                </option>
              ))}
            </SelectField>
          </SettingsBlock>
          <LinksBlock links={links} onChange={(next) => update({ links: next })} />
          <UnsavedBar
            visible={form.dirty}
            onReset={form.discard}
            onSave={form.submit}
            saving={form.saving}
            canSave={areLinksSound && isWithinLimits}
            isOvertaken={form.isOvertaken}
            error={form.error}
          />
        </div>
        <ProfilePreview detail={detail} draft={value} />
      </div>
    </div>
  )
}
