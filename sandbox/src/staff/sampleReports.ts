/** What waits for the staff of the sample platform: reports that belong to no community. */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { Report } from '@kelva/contract/moderation'
import { communitySnapshot, draftReport, messageSnapshot, type NewReport, userSnapshot } from '../moderation/reports'
import { addMessage } from '../posting'
import type { Account, World } from '../state'
import type { SampleName } from '../world'

export function writeStaffReports(world: World, people: Record<SampleName, Account>, start: number) {
  const idOf = (name: SampleName) => people[name].user.id
  const moderator = world.accountByName('nil')!.user.id
  const add = (ago: number, reporter: SampleName, given: Omit<NewReport, 'community'>, more: Partial<Report> = {}) => {
    const report = { ...draftReport(world, idOf(reporter), { ...given, community: null }, start - ago), ...more }
    world.reports.set(report.id, report)
  }
  const person = (name: SampleName) => ({
    targetType: 'USER' as const,
    targetId: idOf(name),
    targetUserId: idOf(name),
    snapshot: userSnapshot(world, idOf(name), null),
  })
  const community = (name: string) => {
    const found = [...world.communities.values()].find((one) => one.name === name)!
    const snapshot = communitySnapshot(found)
    return { targetType: 'COMMUNITY' as const, targetId: found.id, targetUserId: null, snapshot }
  }
  const closed = (status: 'ACTIONED' | 'DISMISSED', ago: number, resolution: string) => ({
    status,
    resolution,
    assigneeId: moderator,
    resolvedAt: world.iso(start - ago),
  })

  add(
    6 * DAY_MS,
    'irem',
    { ...person('onur'), reason: 'IMPERSONATION', details: 'Tanınmış bir yayıncının adını kullanıyor.' },
    closed('ACTIONED', 5 * DAY_MS, 'Adını değiştirdi.'),
  )
  add(
    4 * DAY_MS,
    'burak',
    { ...community('Ders Odası'), reason: 'SPAM', details: 'Sürekli davet geliyor.' },
    closed('DISMISSED', 3 * DAY_MS, 'Davetleri üyeler gönderiyor, kurallara uygun.'),
  )
  add(
    9 * HOUR_MS,
    'can',
    { ...community('Gece Koşucuları'), reason: 'OTHER', details: 'Üyelerden katılım ücreti istiyorlar.' },
    { status: 'REVIEWING', assigneeId: moderator },
  )
  add(3 * HOUR_MS, 'defne', { ...person('onur'), reason: 'SELF_HARM', details: 'Durum yazısı beni endişelendirdi.' })

  const conversationId = world.newId(start - 2 * DAY_MS)
  world.conversations.set(conversationId, {
    id: conversationId,
    type: 'DM',
    memberIds: [idOf('burak'), idOf('elif')],
    name: null,
    iconUrl: null,
    ownerId: null,
    lastMessageId: null,
  })
  const content = 'Hesabını doğrulamak için şifreni buraya yaz, yoksa bu gece kapanacak.'
  const { message } = addMessage(world, conversationId, idOf('burak'), { content }, start - 50 * MINUTE_MS)
  add(40 * MINUTE_MS, 'elif', {
    targetType: 'MESSAGE',
    targetId: message.id,
    targetUserId: message.authorId,
    reason: 'IMPERSONATION',
    details: 'KELVA ekibinden olduğunu söylüyor.',
    snapshot: messageSnapshot(world, message),
  })
}
