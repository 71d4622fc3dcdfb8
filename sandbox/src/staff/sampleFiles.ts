/** What the staff have on their desks: questions about personal data, legal holds, and looks into conversations. */
import { DAY_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { dayOf } from '../economy/calendar'
import type { World } from '../state'
import type { GrantState } from './grants'
import type { PrivacyRequestState } from './privacy'

type SampleRequest = Pick<PrivacyRequestState, 'kind' | 'channel' | 'requesterName' | 'details'> &
  Partial<PrivacyRequestState> & { daysAgo: number; username?: string }

const REQUESTS: readonly SampleRequest[] = [
  {
    daysAgo: 44,
    kind: 'ACCESS',
    channel: 'email',
    requesterName: 'Can Aksoy',
    username: 'can',
    details: 'Hakkımda hangi verileri tuttuğunuzu öğrenmek istiyorum.',
    status: 'DONE',
    resolution: 'Verilerinin bir kopyası e-postayla gönderildi.',
  },
  {
    daysAgo: 33,
    kind: 'OBJECTION',
    channel: 'kep',
    requesterName: 'Aksu Hukuk Bürosu',
    details: 'Müvekkilimizin verilerinin istatistik amacıyla işlenmesine itiraz ediyoruz.',
    status: 'IN_PROGRESS',
  },
  {
    daysAgo: 25,
    kind: 'DELETION',
    channel: 'contact',
    requesterName: 'Derya Koç',
    username: 'derya',
    details: 'Hesabımla birlikte bütün verilerimin silinmesini istiyorum.',
  },
  {
    daysAgo: 4,
    kind: 'CORRECTION',
    channel: 'post',
    requesterName: 'Elif Doğan',
    username: 'elif',
    details: 'Doğum tarihim yanlış kaydedilmiş.',
  },
]

export function writeStaffFiles(world: World, start: number) {
  const idOf = (username: string): Snowflake => world.accountByName(username)!.user.id
  const { privacyRequests, holds, grants, blockedOn } = world.staff

  for (const { daysAgo, username, ...given } of REQUESTS) {
    const receivedAt = start - daysAgo * DAY_MS
    const id = world.newId(receivedAt)
    const isDone = given.status === 'DONE'
    privacyRequests.set(id, {
      id,
      status: 'OPEN',
      requesterEmail: `${username ?? 'bilgi'}@posta.example`,
      userId: username ? idOf(username) : null,
      resolution: null,
      receivedAt,
      closedAt: isDone ? receivedAt + 9 * DAY_MS : null,
      handledBy: given.status ? idOf('sude') : null,
      ...given,
    })
  }

  const hold = (username: string, daysAgo: number, reference: string, reason: string, releasedAt: number | null) => {
    const createdAt = start - daysAgo * DAY_MS
    const id = world.newId(createdAt)
    const releasedBy = releasedAt && idOf('asli')
    holds.set(id, {
      id,
      userId: idOf(username),
      reference,
      reason,
      createdBy: idOf('kerem'),
      createdAt,
      releasedBy: releasedBy || null,
      releasedAt,
    })
  }
  hold('tolga', 50, '2026/1187 soruşturma', 'Savcılığın yazısı üzerine.', start - 12 * DAY_MS)
  hold('derya', 2, '2026/2204 soruşturma', 'Mahkeme, yazışmaların saklanmasını istedi.', null)

  const grant = (members: [string, string], minutesAgo: number, fields: Partial<GrantState>) => {
    const conversation = world
      .conversationsOf(idOf(members[0]))
      .find(({ type, memberIds }) => type === 'DM' && memberIds.includes(idOf(members[1])))!
    const createdAt = start - minutesAgo * MINUTE_MS
    const id = world.newId(createdAt)
    grants.set(id, {
      id,
      status: 'ACTIVE',
      channelId: conversation.id,
      anchorId: conversation.lastMessageId!,
      reason: 'Resmî talepteki yazışmanın doğrulanması.',
      reportId: null,
      legalReference: '2026/1187 soruşturma',
      requestedBy: idOf('kerem'),
      createdAt,
      activatedAt: createdAt + 40 * MINUTE_MS,
      notice: null,
      ...fields,
    })
  }
  grant(['ece', 'elif'], (16 * DAY_MS) / MINUTE_MS, { status: 'CLOSED', notice: 'withheld' })
  grant(['deniz', 'baran'], 45, { requestedBy: idOf('asli'), legalReference: '2026/2204 soruşturma' })

  blockedOn.set(dayOf(start - DAY_MS), 3)
}
