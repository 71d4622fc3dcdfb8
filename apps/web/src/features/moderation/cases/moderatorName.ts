import { AUTOMOD_MODERATOR_ID, type ModerationCase } from '@kelva/contract/moderation'

/** The moderator who took an action; `automodText` if a rule did. */
export function moderatorName(
  { moderatorId, moderator }: ModerationCase,
  name: (id: string) => string,
  automodText: string,
): string {
  if (moderatorId === AUTOMOD_MODERATOR_ID) return automodText
  return moderator?.displayName ?? name(moderatorId)
}
