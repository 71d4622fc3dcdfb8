/** The rules for editing a profile: which values may be saved, and what is sent. */

import { LIMITS } from '@kelva/contract/limits'
import type { User } from '@kelva/contract/records'
import type { ProfilePatch } from '@kelva/contract/userSettings'
import { isHexColor, isVisible } from '@kelva/contract/validators'
import { toLowerTr } from '@kelva/shared/folding'
import { attachmentOf, type ImageChange } from '../../../shell/parts/useImageUpload'

export interface ProfileDraft {
  displayName: string
  pronouns: string
  bio: string
  /** null means the default colour. */
  accentColor: string | null
  tags: string[]
  bannerArt: string | null
}

export interface ImageChanges {
  avatar: ImageChange | null
  banner: ImageChange | null
}

export const draftOf = (me: User): ProfileDraft => ({
  displayName: me.displayName,
  pronouns: me.pronouns ?? '',
  bio: me.bio ?? '',
  accentColor: me.accentColor ?? null,
  tags: me.tags ?? [],
  bannerArt: me.bannerArt ?? null,
})

export type ProfileProblem = keyof Omit<ProfileDraft, 'bannerArt'>

/** The fields with values that cannot be saved. */
export function profileProblems({ displayName, pronouns, bio, accentColor, tags }: ProfileDraft): ProfileProblem[] {
  const name = displayName.trim()
  const hasProblem: Record<ProfileProblem, boolean> = {
    displayName: !isVisible(name) || name.length > LIMITS.displayNameLength,
    bio: bio.length > LIMITS.bioLength,
    pronouns: pronouns.length > LIMITS.pronounsLength,
    accentColor: accentColor !== null && !isHexColor(accentColor),
    tags: tags.length > LIMITS.profileTags || tags.some((tag) => !tag.trim() || tag.length > LIMITS.tagLength),
  }
  return (Object.keys(hasProblem) as ProfileProblem[]).filter((field) => hasProblem[field])
}

/** The differences from the record, in the server's form; empty when there is nothing to save. */
export function profilePatch(base: ProfileDraft, edited: ProfileDraft, { avatar, banner }: ImageChanges): ProfilePatch {
  const patch: ProfilePatch = {}
  const displayName = edited.displayName.trim()
  const pronouns = edited.pronouns.trim()
  const tags = edited.tags.map((tag) => tag.trim()).filter(Boolean)
  if (displayName !== base.displayName) patch.displayName = displayName
  if (pronouns !== base.pronouns) patch.pronouns = pronouns
  if (edited.bio !== base.bio) patch.bio = edited.bio
  if (edited.accentColor !== base.accentColor) patch.accentColor = edited.accentColor
  if (JSON.stringify(tags) !== JSON.stringify(base.tags)) patch.tags = tags
  if (avatar) patch.avatarAttachmentId = attachmentOf(avatar)
  if (banner) patch.bannerAttachmentId = attachmentOf(banner)
  // An uploaded banner takes precedence over a scene.
  if (edited.bannerArt !== base.bannerArt && banner?.kind !== 'set') patch.bannerArt = edited.bannerArt
  return patch
}

/** How choosing a scene changes the banner. The stored scene appears as soon as the uploaded picture is removed. */
export function bannerAfterScene(
  scene: string,
  own: Pick<User, 'bannerUrl' | 'bannerArt'>,
  banner: ImageChange | null,
): ImageChange | null {
  if (own.bannerUrl && scene === own.bannerArt) return { kind: 'remove' }
  return banner?.kind === 'set' ? null : banner
}

/** The tags with one more, if there is room and it is new. */
export function withTag(tags: string[], typed: string): string[] {
  const tag = typed.trim().replace(/\s+/g, ' ').slice(0, LIMITS.tagLength).trim()
  const isThere = tags.some((other) => toLowerTr(other) === toLowerTr(tag))
  return !tag || isThere || tags.length >= LIMITS.profileTags ? tags : [...tags, tag]
}
