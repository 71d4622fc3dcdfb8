/** Texts of a salon that are put together from names and numbers. */

import type { Salon, SalonMember } from '@kelva/contract/cinema'
import type { LocaleCode, Snowflake } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import { locativeSuffix } from '../../core/texts/caseEndings'
import { localeTag } from '../../core/texts/format'

type Members = readonly Pick<SalonMember, 'user'>[]

/** The title of a salon without a name consists of its members' names. */
export function salonTitle(t: TFunction, { name, owner }: Pick<Salon, 'name' | 'owner'>, members: Members): string {
  if (name) return name
  const names = members.map(({ user }) => user.displayName)
  if (!members.some(({ user }) => user.id === owner.id)) names.unshift(owner.displayName)
  const [a, b, ...others] = names
  if (b === undefined) return t('salon.titleSolo', { name: a })
  return others.length === 0 ? t('salon.titlePair', { a, b }) : t('salon.titleMany', { a, b, count: others.length })
}

/** The text about who controls the film. The audience of a showing reads the community's name, when it is known. */
export function remoteHolderLabel(
  t: TFunction,
  { type, sourceType, remotePolicy, owner }: Pick<Salon, 'type' | 'sourceType' | 'remotePolicy' | 'owner'>,
  members: Members,
  meId: Snowflake | null,
  isMine: boolean,
  community = '',
): string {
  if (sourceType === 'screen') return t('salon.remoteBroadcaster')
  if (type === 'community' && !isMine && community) return t('salon.remoteTeam', { community })
  if (remotePolicy === 'all') return t(members.length <= 2 ? 'salon.remoteBoth' : 'salon.remoteAll')
  if (remotePolicy === 'selected') return t(isMine ? 'salon.remoteMineSelected' : 'salon.remoteSelected')
  if (meId === owner.id) return t('salon.remoteMine')
  return t('salon.remoteOwner', { name: owner.displayName, sfx: locativeSuffix(owner.displayName) })
}

/** The distance between players, in either direction. */
export function driftSecondsText(t: TFunction, driftMs: number, language: LocaleCode): string {
  const seconds = Math.abs(driftMs) / 1000
  const format = { minimumFractionDigits: 1, maximumFractionDigits: 1 }
  return t('salon.seconds', { n: seconds.toLocaleString(localeTag(language), format) })
}
