/** The platform's test controls, for browser tests: faults, events, sockets, sessions, the clock and the log. */
import type { EarnRuleCode } from '@kelva/contract/market'
import type { SettingKey, SettingValues } from '@kelva/contract/staff/settings'
import type { SalonPlan } from './cinema/cinema'
import type { Fault, LoggedFrame, LoggedRequest, RequestMatch } from './controls'
import type { OrderDecision } from './economy/orders'
import type { Performance } from './media/player'
import type { Mail } from './platform'
import type { SandboxSummary } from './summary'

export type { Fault, LoggedFrame, LoggedRequest, RequestMatch } from './controls'
export type { SandboxSummary } from './summary'

const PATIENCE_MS = 10_000
const LOOK_AGAIN_MS = 25

/** A rule that is in force until it is removed. */
export class ActiveFault {
  constructor(
    private readonly client: TestClient,
    readonly id: number,
  ) {}

  /** How many requests matched, how many the fault hit, and how many are held now. */
  counts(): Promise<{ seen: number; hits: number; held: number }> {
    return this.client.send('GET', `/rules/${this.id}`)
  }

  /** Waits until that many requests are held at once. */
  async holding(count = 1): Promise<void> {
    await this.client.until(async () => (await this.counts()).held >= count, `${count} held requests`)
  }

  /** Releases everything that is held, or one request by its place in the queue, so that any order can be tested. */
  release(index?: number): Promise<void> {
    return this.client.send('POST', `/rules/${this.id}/release`, { index })
  }

  /** Ends the rule and releases what it still holds. */
  remove(): Promise<void> {
    return this.client.send('DELETE', `/rules/${this.id}`)
  }
}

export class TestClient {
  constructor(readonly url: string) {}

  async send<T>(method: string, path: string, body?: unknown): Promise<T> {
    const response = await fetch(`${this.url}/__test${path}`, {
      method,
      headers: { 'content-type': 'application/json' },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    if (!response.ok) throw new Error(`Test control ${method} ${path} answered ${response.status}`)
    const text = await response.text()
    return (text ? JSON.parse(text) : undefined) as T
  }

  async until(isTrue: () => Promise<boolean>, what: string): Promise<void> {
    const end = Date.now() + PATIENCE_MS
    while (!(await isTrue())) {
      if (Date.now() > end) throw new Error(`Waited in vain for ${what}`)
      await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS))
    }
  }

  // ── Requests ────────────────────────────────────────────────────────────────────────────────────────────────────

  async fault(match: RequestMatch, fault: Fault): Promise<ActiveFault> {
    const { id } = await this.send<{ id: number }>('POST', '/rules', { match, fault })
    return new ActiveFault(this, id)
  }

  /** Keeps matching requests until released: by default their work is done and only the answer waits. */
  hold(match: RequestMatch, at: 'request' | 'answer' = 'answer'): Promise<ActiveFault> {
    return this.fault(match, { kind: 'hold', at })
  }

  refuse(match: RequestMatch, status: number, body: Record<string, unknown> = {}): Promise<ActiveFault> {
    return this.fault(match, { kind: 'refuse', status, ...body })
  }

  /** Breaks the connection; at `answer` the platform has done the work and only its answer is lost. */
  cut(match: RequestMatch, at: 'request' | 'answer' = 'request'): Promise<ActiveFault> {
    return this.fault(match, { kind: 'cut', at })
  }

  delay(match: RequestMatch, ms: number, at: 'request' | 'answer' = 'answer'): Promise<ActiveFault> {
    return this.fault(match, { kind: 'delay', at, ms })
  }

  // ── Gateway and sessions ────────────────────────────────────────────────────────────────────────────────────────

  /** Sends an event to everybody, or to one person's sessions. */
  event(t: string, d: unknown, user?: string): Promise<void> {
    return this.send('POST', '/event', { t, d, user })
  }

  /** Closes gateway sockets. With `forget` their sessions are gone too, so that clients must identify again. */
  closeSockets(options: { user?: string; code?: number; forget?: boolean } = {}): Promise<void> {
    return this.send('POST', '/sockets/close', options)
  }

  /** Leaves sockets open but dead: nothing is sent and no heartbeat answered. */
  silence(options: { user?: string; silent?: boolean } = {}): Promise<void> {
    return this.send('POST', '/sockets/silence', options)
  }

  /** Makes access tokens stale; with `forGood` the sign-in itself ends and cannot be renewed. */
  expire(options: { user?: string; forGood?: boolean } = {}): Promise<void> {
    return this.send('POST', '/expire', options)
  }

  // ── Voice ───────────────────────────────────────────────────────────────────────────────────────────────────────

  /**
   * Puts somebody without a browser into a voice room, a stage (as a speaker) or a running call. They really sit in its
   * media room: others hear them hum with `speaks` and see a short film with `camera` or `screen`; without any of these
   * their microphone is open and silent.
   */
  joinVoice(user: string, channelId: string, performance: Performance = {}): Promise<void> {
    return this.send('POST', '/voice/join', { user, channelId, ...performance })
  }

  /** Takes anybody out of voice, as if they had left. */
  leaveVoice(user: string): Promise<void> {
    return this.send('POST', '/voice/leave', { user })
  }

  /**
   * Breaks a person's present media connection. `drop` cuts the signalling socket, and the client continues where it
   * was; after `forget` it has to connect again; `remove` removes the person from the media room without an event of
   * the gateway.
   */
  breakMedia(user: string, how: 'drop' | 'forget' | 'remove' = 'drop'): Promise<void> {
    return this.send('POST', '/media/break', { user, how })
  }

  /** Turns new media connections away, of one person or of everybody; `refuse: false` ends it. */
  refuseMedia(options: { user?: string; refuse?: boolean } = {}): Promise<void> {
    const { user, refuse: on = true } = options
    return this.send('POST', '/media/fault', { kind: 'refused', user, on })
  }

  /** Leaves media connections open but dead: nothing is answered, and neither sound nor pictures get through. */
  silenceMedia(options: { user?: string; silent?: boolean } = {}): Promise<void> {
    const { user, silent: on = true } = options
    return this.send('POST', '/media/fault', { kind: 'silent', user, on })
  }

  /** Makes the room tokens stale that a person holds; running connections stay, new ones need a fresh token. */
  expireRoomTokens(user: string): Promise<void> {
    return this.send('POST', '/media/fault', { kind: 'expired', user })
  }

  // ── Cinema ──────────────────────────────────────────────────────────────────────────────────────────────────────

  /** Opens a salon as somebody; fields that are missing get the dialog's defaults. */
  async openSalon(user: string, plan: Partial<SalonPlan> & Pick<SalonPlan, 'channelId' | 'type' | 'sourceType'>) {
    return (await this.send<{ id: string }>('POST', '/cinema/open', { user, ...plan })).id
  }

  /** Gives a simulated person a seat in a salon, where they stay until they are removed. */
  joinSalon(user: string, salonId: string, readyState: 'waiting' | 'loading' | 'ready' = 'ready'): Promise<void> {
    return this.send('POST', '/cinema/join', { user, salonId, readyState })
  }

  /**
   * Does what a member's page would send: {t: 'command', type: 'pause'}, {t: 'member', buffering: true},
   * {t: 'drift', driftMs: 40}, {t: 'reaction', emoji: '🔥'}. Answers with the code of the refusal, if any.
   */
  inSalon(user: string, salonId: string, frame: Record<string, unknown>): Promise<{ code: string | null }> {
    return this.send('POST', '/cinema/frame', { user, salonId, ...frame })
  }

  /** Whether pages that load from now on play the video site's films through its player or simulate them. */
  playVideos(youtube: 'live' | 'fake'): Promise<void> {
    return this.send('POST', '/cinema/player', { youtube })
  }

  // ── Economy ─────────────────────────────────────────────────────────────────────────────────────────────────────

  /** Changes fields of one of the platform's settings, like its staff; open pages are told. */
  changeSetting<Key extends SettingKey>(key: Key, fields: Partial<SettingValues[Key]>): Promise<void> {
    return this.send('POST', '/setting', { key, fields })
  }

  /** Adds or removes ZEL until somebody has this much to spend. */
  setBalance(user: string, balance: number): Promise<void> {
    return this.send('POST', '/economy/balance', { user, balance })
  }

  /** Pays by a rule, as if somebody had done what it asks for; null when its limits allow nothing more. */
  reward(user: string, ruleCode: EarnRuleCode): Promise<{ reward: { amount: number; held: boolean } | null }> {
    return this.send('POST', '/economy/reward', { user, ruleCode })
  }

  /** Lets rules pay this share of their amounts, as when the month's budget runs short. */
  payPercent(percent: number): Promise<void> {
    return this.send('POST', '/economy/reward-percent', { percent })
  }

  /** Whether the payment provider gives money back when it is asked to. */
  refund(on: boolean) {
    return this.send('POST', '/economy/refunds', { on })
  }

  /** Lets somebody reach the goal of a quest, so that its reward can be claimed. */
  completeQuest(user: string, questId: string): Promise<void> {
    return this.send('POST', `/economy/quests/${questId}/complete`, { user })
  }

  /** How many there are left of something that the market sells; null for as many as one likes (not of codes). */
  setStock(sku: string, count: number | null): Promise<void> {
    return this.send('POST', '/economy/stock', { sku, count })
  }

  /** Does what the platform's staff can do with an order: look into it, give lira back, or close it unpaid. */
  decideOrder(orderId: string, decision: OrderDecision): Promise<void> {
    return this.send('POST', `/economy/orders/${orderId}`, { decision })
  }

  // ── The arena ───────────────────────────────────────────────────────────────────────────────────────────────────

  /** Whether sample people join teams and listings that lack players; they do by default. */
  fillTeams(on: boolean): Promise<void> {
    return this.send('POST', '/arena/company', { on })
  }

  // ── The world ───────────────────────────────────────────────────────────────────────────────────────────────────

  /** Sets the platform's clock, which continues from there; null returns to the real time. */
  setClock(at: Date | null): Promise<{ now: string }> {
    return this.send('POST', '/clock', { at: at?.toISOString() ?? null })
  }

  /** From now on desktop hosts older than this have to update before they start; null allows them all. */
  supportDesktopFrom(min: string | null): Promise<void> {
    return this.send('POST', '/desktop-version', { min })
  }

  /** Changes an entry of the staff's log without updating its hash. */
  alterAuditEntry(seq: number): Promise<void> {
    return this.send('POST', '/staff/alter-audit', { seq })
  }

  /** The sample world as it was at the start: nobody signed in, no faults, an empty log. */
  reset(): Promise<void> {
    return this.send('POST', '/reset')
  }

  log(): Promise<{ requests: LoggedRequest[]; frames: LoggedFrame[] }> {
    return this.send('GET', '/log')
  }

  clearLog(): Promise<void> {
    return this.send('DELETE', '/log')
  }

  /** What would have been e-mailed, oldest first. */
  mails(): Promise<Mail[]> {
    return this.send('GET', '/mails')
  }

  /** Identifiers of people, communities, channels, boards and conversations by name. */
  world(): Promise<SandboxSummary> {
    return this.send('GET', '/world')
  }
}
