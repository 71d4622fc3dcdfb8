/** How editing a community's presentation changes its record. */

import type { CommunityDetail, CommunityLink } from '@kelva/contract/communities'
import { LIMITS } from '@kelva/contract/limits'
import { isCommunityCategory } from '@kelva/contract/tables'
import { isAllowedLinkUrl } from '@kelva/contract/validators'
import { toLowerTr } from '@kelva/shared/folding'

export interface ProfileDraft {
  description: string
  longDescription: string
  tags: string[]
  /** One that this version does not know is kept. */
  category: string
  links: CommunityLink[]
}

/** A missing text is the same as an empty one. */
export const toProfileDraft = (detail: CommunityDetail): ProfileDraft => ({
  description: detail.description ?? '',
  longDescription: detail.longDescription ?? '',
  tags: detail.tags,
  category: detail.category ?? '',
  links: detail.links,
})

export type TagProblem = 'empty' | 'tooLong' | 'full' | 'duplicate'

/**
 * Returns a new array or the first problem found, and leaves `tags` as it was. The order of the
 * checks decides what is reported: in a full list, a repeated tag is 'full' and not 'duplicate'.
 */
export function addCommunityTag(tags: string[], typed: string): { tags: string[] } | { error: TagProblem } {
  // Trimming comes first, so that the '#' in ' #art' is at the start and can be removed. Only one
  // is taken: '##art' becomes '#art'.
  const tag = typed.trim().replace(/^#/, '')
  if (!tag) return { error: 'empty' }
  if (tag.length > LIMITS.tagLength) return { error: 'tooLong' }
  if (tags.length >= LIMITS.communityTags) return { error: 'full' }
  // Both sides are folded for the comparison alone. The tag is stored in the case it was typed in.
  if (tags.some((other) => toLowerTr(other) === toLowerTr(tag))) return { error: 'duplicate' }
  return { tags: [...tags, tag] }
}

export interface LinkProblems {
  label?: 'required' | 'tooLong'
  url?: 'invalid'
}

export function checkCommunityLink({ label, url }: CommunityLink): LinkProblems {
  const name = label.trim()
  const address = url.trim()
  // A condition that is false spreads to nothing, so a link without problems gives an empty
  // object.
  return {
    ...(name === '' && { label: 'required' }),
    ...(name.length > LIMITS.linkLabelLength && { label: 'tooLong' }),
    ...(!(/^https?:\/\//i.test(address) && isAllowedLinkUrl(address)) && { url: 'invalid' }),
  }
}

/** The request's body: the changed fields alone, since other administrators may be changing the rest. */
export function buildProfilePatch({ description, category, links, ...asTyped }: Partial<ProfileDraft>) {
  // The long description and the tags pass through as they are. Tests for undefined let an emptied
  // description through as '', and an empty array is truthy, so removing the last link still sends
  // `links: []`. A category that isCommunityCategory does not accept is left out.
  return {
    ...asTyped,
    ...(description !== undefined && { description: description.trim() }),
    ...(category !== undefined && isCommunityCategory(category) && { category }),
    ...(links && { links: links.map(({ label, url }) => ({ label: label.trim(), url: url.trim() })) }),
  }
}
