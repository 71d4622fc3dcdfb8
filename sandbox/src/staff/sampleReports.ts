/** What waits for the staff of the sample platform: reports that belong to no community. */
import type { Report } from '@kelva/contract/moderation'
import { communitySnapshot, draftReport, messageSnapshot, type NewReport, userSnapshot } from '../moderation/reports'
import { addMessage } from '../posting'
import type { Account, World } from '../state'
import type { SampleName } from '../world'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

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
    6 * DAY,
    'irem',
    { ...person('onur'), reason: 'IMPERSONATION', details: 'Tanınmış bir yayıncının adını kullanıyor.' },
    closed('ACTIONED', 5 * DAY, 'Adını değiştirdi.'),
  )
  add(
    4 * DAY,
    'burak',
    { ...community('Ders Odası'), reason: 'SPAM', details: 'Sürekli davet geliyor.' },
    closed('DISMISSED', 3 * DAY, 'Davetleri üyeler gönderiyor, kurallara uygun.'),
  )
  add(
    9 * HOUR,
    'can',
    { ...community('Gece Koşucuları'), reason: 'OTHER', details: 'Üyelerden katılım ücreti istiyorlar.' },
    { status: 'REVIEWING', assigneeId: moderator },
  )
  add(3 * HOUR, 'defne', { ...person('onur'), reason: 'SELF_HARM', details: 'Durum yazısı beni endişelendirdi.' })

  const conversationId = world.newId(start - 2 * DAY)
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
  const { message } = addMessage(world, conversationId, idOf('burak'), { content }, start - 50 * MINUTE)
  add(40 * MINUTE, 'elif', {
    targetType: 'MESSAGE',
    targetId: message.id,
    targetUserId: message.authorId,
    reason: 'IMPERSONATION',
    details: 'KELVA ekibinden olduğunu söylüyor.',
    snapshot: messageSnapshot(world, message),
  })
}
