/** How ready the members of a salon are, in words. */

import type { Salon, SalonMember } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import type { BadgeTone, IconName } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { formatPlaybackTime } from '../../../core/texts/format'
import { SUBTITLE_LABELS } from '../files/localFileStore'

/**
 * Two results mean the same film. Null, for a member who was not compared, gives false.
 */
export const hasSameFile = ({ match }: Pick<SalonMember, 'match'>): boolean =>
  match === 'match' || match === 'same_file'

/** What matters besides a member's own record. */
export interface MemberPlace {
  source: Salon['sourceType']
  ownerId: Snowflake
  meId: Snowflake | null
  /** Said that they have no copy of the film. */
  lacksFile: boolean
}

/**
 * The icon is optional: a mismatch, and waiting for something other than a file, have none.
 */
export interface ReadyBadge {
  tone: BadgeTone
  icon?: IconName
  text: string
}

export function readyBadge(t: TFunction, member: SalonMember, { source, ownerId, lacksFile }: MemberPlace): ReadyBadge {
  const isFile = source === 'local_file'
  switch (member.readyState) {
    case 'ready': {
      // The owner's file is the one that others are compared with, so the owner is plainly ready,
      // as is a member without a match result.
      const isCompared = isFile && member.user.id !== ownerId && hasSameFile(member)
      return { tone: 'success', icon: 'check', text: t(isCompared ? 'lobby.matched' : 'lobby.ready') }
    }
    case 'loading':
      return { tone: 'warning', icon: 'clock', text: t(isFile ? 'lobby.checking' : 'lobby.loading') }
    case 'mismatch':
      return { tone: 'danger', text: t('lobby.mismatch') }
    case 'waiting':
      if (!isFile) return { tone: 'neutral', text: t('lobby.waiting') }
      // Reached only while waiting, so somebody who said they have no copy and then picks a file
      // is shown as checking.
      if (lacksFile) return { tone: 'warning', icon: 'file', text: t('lobby.noCopy') }
      return { tone: 'neutral', icon: 'clock', text: t('lobby.fileWaiting') }
  }
}

/** The line under a member's name. */
export function lobbyMemberLine(t: TFunction, member: SalonMember, place: MemberPlace): string {
  const { readyState, online } = member
  // Formats 61,000 ms as 0:01:01. An unknown duration becomes an empty text in the mismatch lines.
  const duration = member.fileDurationMs === null ? '' : formatPlaybackTime(member.fileDurationMs)
  const away = t('lobby.lineAway')
  // Being away is looked at last: a member who is offline but ready still reads as ready.
  switch (place.source) {
    case 'screen':
      if (readyState === 'ready') return t('screen.lineInRoom')
      return online ? t('screen.lineNotInRoom') : away
    case 'youtube':
      if (readyState === 'ready') return t('lobby.lineReady')
      if (readyState === 'loading') return t('lobby.lineLoading')
      if (readyState === 'mismatch') return t('lobby.lineMismatch', { duration })
      return online ? t('lobby.lineWaiting') : away
    case 'local_file':
      if (readyState === 'ready') return withSubtitles(t, t('lobby.lineFileReady'), member)
      if (readyState === 'loading') return t('lobby.lineFileChecking')
      if (readyState === 'mismatch') {
        // The reader's own row is worded differently from the rows of others, though both contain
        // the duration of the differing file.
        const line = member.user.id === place.meId ? 'lobby.lineMismatch' : 'lobby.lineMismatchOther'
        return withSubtitles(t, t(line, { duration }), member)
      }
      // Comes before the online check, so the missing copy is still told when that member is away.
      if (place.lacksFile) return t('lobby.lineNoCopy')
      return online ? t('lobby.lineFileWaiting') : away
  }
}

function withSubtitles(t: TFunction, line: string, { subtitleLabel }: SalonMember): string {
  if (!subtitleLabel) return line
  // Labels arrive as plain text from other members. Only those in the list have a translation, so
  // 'tr' becomes "Türkçe" and an unlisted label is shown as it came.
  const known = SUBTITLE_LABELS.find((label) => label === subtitleLabel)
  return `${line} · ${t('lobby.lineSubs', { label: known ? t(`subs.labels.${known}`) : subtitleLabel })}`
}
