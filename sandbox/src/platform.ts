/** The running platform: the world, who is signed in, and how changes reach the people who may see them. */
import type { GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import { GatewayCloseCode, GatewayOp } from '@kelva/contract/protocol'
import type { NotificationReadSelector, Snowflake, UserNotification } from '@kelva/contract/records'
import type { AuditAction } from '@kelva/contract/tables'
import { isMinor } from './ages'
import { Arena } from './arena/arena'
import { auditChanges, auditTargetType } from './audit'
import { watchBoardRights } from './boards/boards'
import { Cinema } from './cinema/cinema'
import { Economy } from './economy/economy'
import { Events } from './events'
import { type EventData, Gateway, type GatewaySession } from './gateway'
import { newSecret } from './passwords'
import { allows, audienceOf, channelRights, communityRights, findPlace } from './rights'
import { rememberStaffWork } from './staff/sampleWork'
import { MAIL_FROM } from './staff/settings'
import { Staff } from './staff/staff'
import type { Account, CommunityState, World } from './state'
import {
  acquaintances,
  channelView,
  communityFields,
  memberView,
  notificationCounts,
  ownUserView,
  presenceView,
  readyPayload,
  userView,
} from './views'
import { Calls } from './voice/calls'
import { Recordings } from './voice/recordings'
import { Voice } from './voice/voice'
import { createWorld } from './world'

const ACCESS_TOKEN_MS = 15 * 60_000
/** A replaced refresh token still works this long: its successor may have been lost on the way. */
const REFRESH_GRACE_MS = 60_000
const CLOCK_CHECK_MS = 1000

export interface SignIn {
  id: string
  userId: Snowflake
  platform: string
  deviceName: string
  place: string | null
  lastActiveAt: number
  refreshToken: string
  previous: { token: string; until: number } | null
}

/** The e-mails that would have been sent. */
export interface Mail {
  /** As an inbox shows it. */
  from: string
  /** Where an answer goes; empty for the sender's own address. */
  replyTo: string
  to: string
  kind:
    | 'verify-email'
    | 'confirm-email-change'
    | 'reset'
    | 'verify-device'
    | 'data-export'
    | 'account-suspended'
    | 'account-reinstated'
    | 'community-suspended'
    | 'community-reinstated'
    | 'template-test'
  token: string
  link: string
  /** Set for a template that the staff try out; such a mail has no link. */
  subject?: string
}

export interface PlatformOptions {
  siteAddress?: string
  heartbeatInterval?: number
  onMail?: (mail: Mail) => void
  onFrame?: (frame: { userId: Snowflake | null; op: number; d: unknown }) => void
}

export class Platform {
  world: World
  readonly gateway: Gateway
  readonly signIns = new Map<string, SignIn>()
  readonly mails: Mail[] = []
  private readonly clockChecks: (() => void)[] = []
  private readonly ticker = setInterval(() => this.checkClock(), CLOCK_CHECK_MS).unref()
  readonly voice = new Voice(this)
  readonly calls = new Calls(this)
  readonly recordings = new Recordings(this)
  readonly cinema = new Cinema(this)
  readonly events = new Events(this)
  readonly arena = new Arena(this)
  readonly economy = new Economy(this)
  readonly staff = new Staff(this)
  /** Pending steps of signing in, by ticket, challenge or e-mailed token; each family keeps its own kinds. */
  readonly pending = new Map<string, unknown>()
  /** Older desktop hosts have to update before they start. */
  desktopMinVersion: string | null = null
  /** Whether the public site has the notices that sponsored quests require. */
  readonly sponsoredQuestsSiteReady = true
  private clockOffset = 0
  private readonly accessTokens = new Map<string, { signInId: string; expiresAt: number }>()
  private readonly shownPresences = new Map<Snowflake, string>()

  constructor(private readonly options: PlatformOptions = {}) {
    this.world = createWorld(this.now)
    this.signInPhones()
    this.gateway = new Gateway(
      {
        authenticate: (token) => {
          const signIn = this.signInOf(token)
          return signIn && { userId: signIn.userId, signInId: signIn.id }
        },
        ready: (session) => {
          const account = this.account(session.userId)
          account.settings.privacy.minor = isMinor(account, this.now()) ?? false
          return readyPayload(this.world, account, session.id, this.isOnline)
        },
        operation: (session, op, data) => this.operation(session, op, data),
        presenceChanged: (userId) => this.presenceChanged(userId),
        received: (session, op, d) => options.onFrame?.({ userId: session?.userId ?? null, op, d }),
      },
      options.heartbeatInterval ?? 41_250,
    )
    rememberStaffWork(this)
  }

  readonly now = () => Date.now() + this.clockOffset

  /** Where people find the application: here, unless it is served elsewhere. */
  get siteAddress() {
    return this.options.siteAddress ?? this.origin
  }

  /** The platform's own address, known once it listens. */
  get origin() {
    return this.world.origin
  }

  set origin(origin: string) {
    this.world.origin = origin
  }

  /** Sets the platform's clock, which continues from there. Null returns to the real time. */
  setClock(at: number | null) {
    this.clockOffset = at === null ? 0 : at - Date.now()
    this.checkClock()
  }

  /** Runs `work` as if it were another time; the sample world's past is made this way. */
  at(time: number, work: () => void) {
    const { clockOffset } = this
    this.clockOffset = time - Date.now()
    try {
      work()
    } finally {
      this.clockOffset = clockOffset
    }
  }

  /** Runs `check` at short intervals and whenever the clock is moved, for everything that happens at a set time. */
  watchClock(check: () => void) {
    this.clockChecks.push(check)
  }

  private checkClock() {
    for (const check of this.clockChecks) check()
  }

  /** Back to the sample world, with nobody there. */
  reset() {
    this.gateway.end(this.gateway.sessions.values(), GatewayCloseCode.AUTHENTICATION_FAILED, 'world reset')
    this.calls.reset()
    this.recordings.reset()
    this.cinema.reset()
    this.events.reset()
    this.voice.reset()
    this.signIns.clear()
    this.accessTokens.clear()
    this.pending.clear()
    this.shownPresences.clear()
    this.mails.length = 0
    this.desktopMinVersion = null
    this.clockOffset = 0
    const { origin } = this
    this.world = createWorld(this.now)
    this.origin = origin
    this.signInPhones()
    rememberStaffWork(this)
  }

  /** The two people whom the sample world is made for are also signed in on a phone. */
  private signInPhones() {
    for (const name of ['deniz', 'ece']) {
      const account = this.world.accountByName(name)
      if (!account) continue
      const phone = this.openSignIn(account, 'android', 'KELVA · Android')
      phone.place = 'İzmir, Türkiye'
      phone.lastActiveAt -= 3 * 24 * 3_600_000
    }
  }

  close() {
    clearInterval(this.ticker)
    this.calls.reset()
    this.recordings.reset()
    this.cinema.close()
    this.voice.reset()
    this.gateway.close()
  }

  readonly isOnline = (userId: Snowflake) =>
    this.gateway.isConnected(userId) || (this.world.accounts.get(userId)?.resident ?? false)

  account(userId: Snowflake): Account {
    const account = this.world.accounts.get(userId)
    if (!account) throw new Error(`no account ${userId}`)
    return account
  }

  sendMail(account: Account, kind: Mail['kind'], path: string, token: string, to = account.email) {
    this.postMail({ to, kind, token, link: `${this.siteAddress}${path}${token}` })
  }

  postMail(letter: Omit<Mail, 'from' | 'replyTo'>) {
    const { name, replyTo } = this.world.staff.setting('mailSender')
    const mail = { from: `${name || MAIL_FROM.name} <${MAIL_FROM.address}>`, replyTo, ...letter }
    this.mails.push(mail)
    this.options.onMail?.(mail)
  }

  // ── Signing in ──────────────────────────────────────────────────────────────────────────────────────────────────

  openSignIn(account: Account, platform: string, deviceName: string): SignIn {
    const signIn = {
      id: this.world.newId(),
      userId: account.user.id,
      platform,
      deviceName,
      place: null,
      lastActiveAt: this.now(),
      refreshToken: newSecret(),
      previous: null,
    }
    this.signIns.set(signIn.id, signIn)
    return signIn
  }

  newAccessToken(signIn: SignIn): string {
    const token = newSecret()
    this.accessTokens.set(token, { signInId: signIn.id, expiresAt: this.now() + ACCESS_TOKEN_MS })
    return token
  }

  /** Replaces the refresh token, or returns undefined for one that is no longer good. */
  refresh(token: string | undefined): SignIn | undefined {
    if (!token) return
    for (const signIn of this.signIns.values()) {
      if (signIn.refreshToken === token) {
        signIn.previous = { token, until: this.now() + REFRESH_GRACE_MS }
        signIn.refreshToken = newSecret()
        return signIn
      }
      if (signIn.previous?.token === token && signIn.previous.until > this.now()) return signIn
    }
  }

  signInOf(token: unknown): SignIn | null {
    const access = typeof token === 'string' ? this.accessTokens.get(token) : undefined
    if (!access || access.expiresAt <= this.now()) return null
    return this.signIns.get(access.signInId) ?? null
  }

  /** Makes every access token of these people stale; with `forGood` their refresh tokens too. */
  expire(userId: Snowflake | undefined, forGood: boolean) {
    const hit = (signIn: SignIn | undefined) => signIn && (!userId || signIn.userId === userId)
    for (const [token, access] of this.accessTokens) {
      if (hit(this.signIns.get(access.signInId))) this.accessTokens.delete(token)
    }
    if (forGood) for (const signIn of [...this.signIns.values()]) if (hit(signIn)) this.closeSignIn(signIn.id)
  }

  /** Signs this person out everywhere but here; returns how many devices that ended. */
  closeOtherSignIns(own: SignIn): number {
    const others = [...this.signIns.values()].filter(({ id, userId }) => userId === own.userId && id !== own.id)
    for (const { id } of others) this.closeSignIn(id)
    return others.length
  }

  closeSignIn(id: string) {
    this.signIns.delete(id)
    this.voice.signedOut(id)
    const sessions = [...this.gateway.sessions.values()].filter((session) => session.signInId === id)
    this.gateway.end(sessions, GatewayCloseCode.AUTHENTICATION_FAILED, 'signed out')
  }

  // ── Telling people ──────────────────────────────────────────────────────────────────────────────────────────────

  toUser<Name extends GatewayEventName>(userId: Snowflake, t: Name, data: GatewayEvents[Name]) {
    this.gateway.send([userId], t, data)
  }

  toCommunity<Name extends GatewayEventName>(community: CommunityState, t: Name, data: EventData<Name>) {
    this.gateway.send(community.members.keys(), t, data)
  }

  /** Everyone who may see the channel, thread or conversation. */
  toPlace<Name extends GatewayEventName>(placeId: Snowflake, t: Name, data: EventData<Name>) {
    this.gateway.send(audienceOf(this.world, placeId), t, data)
  }

  /** Somebody came to a voice room or call, left it or shows something else. */
  voiceChanged(channelId: Snowflake) {
    this.calls.voiceChanged(channelId)
  }

  communityChanged(community: CommunityState) {
    this.toCommunity(community, 'COMMUNITY_UPDATE', communityFields(this.world, community, this.isOnline))
  }

  memberChanged(community: CommunityState, userId: Snowflake) {
    this.toCommunity(community, 'COMMUNITY_MEMBER_UPDATE', memberView(this.world, community, userId))
  }

  /** Those who know a person get the public record, the person the whole one. */
  userChanged(account: Account) {
    const { id } = account.user
    this.toUser(id, 'USER_UPDATE', ownUserView(account))
    this.gateway.send(this.witnessesOf(id), 'USER_UPDATE', userView(this.world, id))
  }

  settingsChanged(account: Account) {
    this.toUser(account.user.id, 'USER_SETTINGS_UPDATE', account.settings)
  }

  /**
   * Runs a change of permissions. People who gain access to a channel receive that channel, and people who lose access
   * lose it, as if it had been created or deleted.
   */
  changingRights<T>(community: CommunityState, change: () => T): T {
    const visible = () =>
      new Map(
        [...community.members.keys()]
          .filter((userId) => this.gateway.sessionsOf(userId).length)
          .map((userId) => {
            const channels = this.world
              .channelsOf(community.id)
              .filter((channel) => allows(channelRights(this.world, channel, userId), 'VIEW_CHANNEL'))
            return [userId, new Set(channels)] as const
          }),
      )
    const before = visible()
    const tellVoice = this.voice.watchRights(community.id)
    const tellBoards = watchBoardRights(this, community)
    const result = change()
    tellVoice()
    tellBoards()
    for (const [userId, now] of visible()) {
      const old = before.get(userId)
      if (!old) continue
      for (const channel of now) {
        if (!old.has(channel)) this.toUser(userId, 'CHANNEL_CREATE', channelView(this.world, channel, userId))
      }
      for (const channel of old) {
        if (now.has(channel) || !this.world.channels.has(channel.id)) continue
        this.toUser(userId, 'CHANNEL_DELETE', { id: channel.id, communityId: community.id })
      }
    }
    return result
  }

  notify(
    userId: Snowflake,
    notification: Pick<UserNotification, 'type' | 'tab'> & Partial<Omit<UserNotification, 'id'>>,
  ) {
    const account = this.world.accounts.get(userId)
    if (!account || account.resident) return
    const actorId = notification.actor?.id
    if (actorId && account.relations.get(actorId)?.type === 'BLOCKED') return
    const record = { id: this.world.newId(), extra: {}, createdAt: this.world.iso(), readAt: null, ...notification }
    account.notifications.push(record)
    this.toUser(userId, 'NOTIFICATION_CREATE', record)
  }

  notificationsRead(account: Account, selector: Omit<NotificationReadSelector, 'readAt'>) {
    const { ids = null, tab = null, upToId = null } = selector
    const unread = notificationCounts(account)
    const data = { ids, tab, upToId, readAt: this.world.iso(), unread }
    this.toUser(account.user.id, 'NOTIFICATIONS_READ', data)
    return { unread }
  }

  /**
   * Writes into the log that administrators read. `before` is the old record and `after` the new fields; something new
   * has no `before`, and something deleted no `after`.
   */
  log(
    community: CommunityState,
    /** Null for what the platform did by itself. */
    actorId: Snowflake | null,
    action: AuditAction,
    targetId: Snowflake | null = null,
    more: { reason?: string | null; before?: object; after?: object } = {},
  ) {
    const { reason = null, before, after } = more
    community.audit.push({
      id: this.world.newId(),
      actorId,
      action,
      targetType: auditTargetType(action),
      targetId,
      reason,
      changes: auditChanges({ ...before }, after && { ...after }),
      createdAt: this.world.iso(),
    })
    this.toCommunity(community, 'AUDIT_LOG_ENTRY_CREATE', (userId: Snowflake) =>
      allows(communityRights(this.world, community, userId), 'VIEW_AUDIT_LOG')
        ? { communityId: community.id }
        : undefined,
    )
  }

  // ── Presence and the client's own operations ────────────────────────────────────────────────────────────────────

  presenceChanged(userId: Snowflake) {
    const account = this.world.accounts.get(userId)
    if (!account) return
    const sessions = this.gateway.sessionsOf(userId)
    account.idle = sessions.length > 0 && sessions.every((session) => session.idle)
    const presence = presenceView(this.world, userId, this.isOnline)
    const text = JSON.stringify(presence)
    if (this.shownPresences.get(userId) === text) return
    this.shownPresences.set(userId, text)
    this.gateway.send(this.witnessesOf(userId), 'PRESENCE_UPDATE', presence)
    const status = account.status === 'invisible' ? account.status : presence.status
    this.toUser(userId, 'PRESENCE_UPDATE', { ...presence, status })
  }

  /** Sends two people who see each other from now on the other one's presence. */
  introduce(one: Snowflake, another: Snowflake) {
    this.toUser(one, 'PRESENCE_UPDATE', presenceView(this.world, another, this.isOnline))
    this.toUser(another, 'PRESENCE_UPDATE', presenceView(this.world, one, this.isOnline))
  }

  private witnessesOf(userId: Snowflake): Set<Snowflake> {
    const members = this.world.communitiesOf(userId).flatMap((community) => [...community.members.keys()])
    const witnesses = new Set([...acquaintances(this.world, userId), ...members])
    witnesses.delete(userId)
    return witnesses
  }

  private operation(session: GatewaySession, op: number, data: unknown) {
    const d = (data ?? {}) as Record<string, unknown>
    const account = this.account(session.userId)
    if (op === GatewayOp.PRESENCE_UPDATE) this.setPresence(session, account, d)
    if (op === GatewayOp.REQUEST_MEMBERS) this.sendMembers(session, d)
    if (op === GatewayOp.ACTIVITY_HEARTBEAT) this.economy.earning.heartbeat(session.userId, d)
    if (op === GatewayOp.CINEMA) this.cinema.frameReceived(session, d)
    if (op === GatewayOp.TYPING_START) {
      const place = findPlace(this.world, String(d.channelId), session.userId)
      if (!place || !allows(place.rights, 'SEND_MESSAGES')) return
      const event = { channelId: place.id, userId: session.userId }
      this.toPlace(place.id, 'TYPING_START', (userId: Snowflake) => (userId === session.userId ? undefined : event))
    }
  }

  private setPresence(session: GatewaySession, account: Account, d: Record<string, unknown>) {
    if (['online', 'idle', 'dnd', 'invisible'].includes(d.status as string)) account.status = d.status as 'online'
    if (Array.isArray(d.activities)) account.activities = d.activities
    if (typeof d.idle === 'boolean') session.idle = d.idle
    this.presenceChanged(account.user.id)
  }

  private sendMembers(session: GatewaySession, d: Record<string, unknown>) {
    const community = this.world.communities.get(String(d.communityId))
    if (!community?.members.has(session.userId)) return
    const limit = Math.min(100, Number(d.limit) || 100)
    const wanted = Array.isArray(d.userIds) ? new Set(d.userIds.slice(0, 100)) : null
    const query = typeof d.query === 'string' ? d.query.toLocaleLowerCase('tr') : ''
    const members = [...community.members.values()]
      .filter((member) => !wanted || wanted.has(member.userId))
      .map((member) => memberView(this.world, community, member.userId))
      .filter(({ user, nickname }) =>
        [user.username, user.displayName, nickname ?? ''].some((name) => name.toLocaleLowerCase('tr').includes(query)),
      )
      .slice(0, limit)
    const presences = members.map((member) => presenceView(this.world, member.user.id, this.isOnline))
    this.gateway.dispatch(session, 'COMMUNITY_MEMBERS_CHUNK', { communityId: community.id, members, presences })
  }
}
