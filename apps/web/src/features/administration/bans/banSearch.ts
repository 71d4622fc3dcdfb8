import type { CommunityBan } from '@kelva/contract/communities'
import { toLowerTr } from '@kelva/shared/folding'

/** Whether a ban is meant by what was typed: a part of a name, of the identifier or of the reason. */
export function banMatchesSearch({ user, reason }: CommunityBan, text: string): boolean {
  const wanted = toLowerTr(text.trim())
  return [user.displayName, user.username, user.id, reason ?? ''].some((part) => toLowerTr(part).includes(wanted))
}
