/** What moderators of the sample world find: reports that wait for them, and what they have done before. */
import { DAY_MS, HOUR_MS, WEEK_MS } from '@kelva/contract/durations'
import type { ReportReason } from '@kelva/contract/moderation'
import type { Account, CommunityState, World } from '../state'
import type { SampleName } from '../world'
import { addCase } from './moderation'
import { draftReport, messageSnapshot, userSnapshot } from './reports'

export function writeReports(
  world: World,
  people: Record<SampleName, Account>,
  community: CommunityState,
  start: number,
) {
  const idOf = (name: SampleName) => people[name].user.id
  const add = (ago: number, reporter: SampleName, given: Omit<Parameters<typeof draftReport>[2], 'community'>) => {
    const report = draftReport(world, idOf(reporter), { ...given, community }, start - ago)
    world.reports.set(report.id, report)
    return report
  }
  const aboutPerson = (name: SampleName, reason: ReportReason, details: string) => ({
    targetType: 'USER' as const,
    targetId: idOf(name),
    targetUserId: idOf(name),
    reason,
    details,
    snapshot: userSnapshot(world, idOf(name), community),
  })

  addCase(world, community.id, idOf('deniz'), 'BAN', idOf('kaan'), {}, start - 30 * DAY_MS)
  const advertising = add(8 * DAY_MS, 'elif', aboutPerson('tolga', 'SPAM', 'Herkese reklam gönderiyor.'))
  const resolvedAt = world.iso(start - WEEK_MS)
  Object.assign(advertising, { status: 'ACTIONED', assigneeId: idOf('baran'), resolution: 'Uyarıldı.', resolvedAt })
  const warning = { reason: 'Özel mesajla reklam yapma.', reportIds: [advertising.id] }
  addCase(world, community.id, idOf('baran'), 'WARN', idOf('tolga'), warning, start - WEEK_MS)
  const ban = { reason: 'Uyarılara rağmen reklam yapmayı sürdürdü.' }
  addCase(world, community.id, idOf('baran'), 'BAN', idOf('tolga'), ban, start - 6 * DAY_MS)

  const insults = { reason: 'Tartışırken hakaret etti.', durationSec: HOUR_MS / 1000 }
  addCase(world, community.id, idOf('zeynep'), 'TIMEOUT', idOf('burak'), insults, start - 2 * DAY_MS)
  add(5 * HOUR_MS, 'defne', aboutPerson('burak', 'HARASSMENT', 'Sesli odada sürekli laf atıyor.'))

  const link = [...world.messages.values()]
    .flat()
    .find((message) => message.communityId === community.id && message.embeds.length > 0)
  if (!link) return
  add(HOUR_MS / 2, 'irem', {
    targetType: 'MESSAGE',
    targetId: link.id,
    targetUserId: link.authorId,
    reason: 'SPAM',
    details: 'Bu adres güvenli mi?',
    snapshot: messageSnapshot(world, link),
  })
}
