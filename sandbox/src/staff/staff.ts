/** The platform's own staff at work: who may do what, what takes a fresh code or a second person, and the log of it all. */
import { createHash } from 'node:crypto'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import {
  APPROVAL_LIFETIME_MS,
  type ApprovalRequest,
  type ApprovalStatus,
  type AuditEntry,
  type StaffAuditAction,
  type StaffPerson,
} from '@kelva/contract/staff/governance'
import { hasStaffPermission, type StaffPermission } from '@kelva/contract/staff/roles'
import type { Context } from 'hono'
import { type Env, me } from '../http'
import type { Platform } from '../platform'
import { conflict, forbidden, missingPermission, Refusal } from '../refusals'
import type { Account } from '../state'
import { userView } from '../views'
import { deliverAnnouncements } from './announcements'
import { eraseAccounts } from './erasure'
import { clearShowcase } from './showcase'
import type { ApprovalState, AuditRecord, Target } from './state'

/** How long a code is good for. */
const CONFIRMED_MS = 10 * 60_000

interface HeldChange {
  action: ApprovalState['action']
  target: Target
  payload?: Record<string, unknown>
  reason: string
  about?: readonly Snowflake[]
  carryOut: () => void
  dropped?: () => void
}

export class Staff {
  /** Until when a sign-in needs no new code. */
  private readonly confirmed = new Map<string, number>()

  constructor(private readonly platform: Platform) {
    platform.watchClock(() => this.expireApprovals())
    platform.watchClock(() => clearShowcase(platform))
    platform.watchClock(() => deliverAnnouncements(platform))
    platform.watchClock(() => eraseAccounts(platform))
  }

  private get state() {
    return this.platform.world.staff
  }

  // ── Who may ask ─────────────────────────────────────────────────────────────────────────────────────────────────

  /** Returns the account that asks, if its role may do this; with null, anybody on the team may. */
  enter(c: Context<Env>, permission: StaffPermission | null): Account {
    const account = me(c)
    const { staffRole } = account.user
    if (!staffRole || (permission && !hasStaffPermission(staffRole, permission))) {
      throw missingPermission(permission ?? 'staff')
    }
    if (!account.backupCodes) {
      throw new Refusal(403, 'STAFF_MFA_REQUIRED', 'Yönetim paneli için iki adımlı doğrulamayı açman gerekiyor.')
    }
    return account
  }

  /** The same for changes, which also need a two-step code, unless one was given lately. */
  change(c: Context<Env>, permission: StaffPermission | null): Account {
    const account = this.enter(c, permission)
    const until = this.confirmed.get(c.get('signIn')?.id ?? '') ?? 0
    if (until > this.platform.now()) return account
    throw new Refusal(403, 'STAFF_SUDO_REQUIRED', 'Bu işlem için doğrulama kodunu yeniden gir.')
  }

  /** Remembers that the person at this sign-in has just given a code. */
  confirm(signInId: string) {
    this.confirmed.set(signInId, this.platform.now() + CONFIRMED_MS)
  }

  person(userId: Snowflake | null): StaffPerson | null {
    return userId && this.platform.world.accounts.has(userId) ? userView(this.platform.world, userId) : null
  }

  /** When somebody was last there; null for those who never came. */
  lastActiveAt(userId: Snowflake): IsoTime | null {
    const { world, signIns, isOnline } = this.platform
    if (isOnline(userId)) return world.iso()
    const times = [...signIns.values()].flatMap((one) => (one.userId === userId ? [one.lastActiveAt] : []))
    return times.length > 0 ? world.iso(Math.max(...times)) : null
  }

  // ── The log ─────────────────────────────────────────────────────────────────────────────────────────────────────

  /** Writes down what somebody of the staff did or looked at; null is the platform itself. */
  log(
    actor: Account | null,
    action: StaffAuditAction,
    target: Target | null = null,
    { reason = null, ...details }: { reason?: string | null } & Record<string, unknown> = {},
  ) {
    const { audit } = this.state
    const record: AuditRecord = {
      seq: (audit.at(-1)?.seq ?? 0) + 1,
      action,
      target,
      actorId: actor?.user.id ?? null,
      actorRole: actor?.user.staffRole ?? null,
      reason,
      details,
      createdAt: this.platform.world.iso(),
    }
    audit.push({ ...record, hash: chained(audit.at(-1)?.hash, record) })
  }

  /** Goes through the whole log; the first entry that is no longer as it was written breaks the chain. */
  verifyLog(): { ok: boolean; checked: number; brokenAt?: number } {
    const { audit } = this.state
    const broken = audit.findIndex(({ hash, ...record }, place) => chained(audit[place - 1]?.hash, record) !== hash)
    if (broken < 0) return { ok: true, checked: audit.length }
    return { ok: false, checked: broken, brokenAt: audit[broken]!.seq }
  }

  auditView({ target, actorId, ...record }: AuditRecord & { hash: string }): AuditEntry {
    return {
      ...record,
      targetType: target?.type ?? null,
      targetId: target?.id ?? null,
      targetLabel: target?.label ?? null,
      actor: this.person(actorId),
    }
  }

  // ── The second person ───────────────────────────────────────────────────────────────────────────────────────────

  /** Keeps a change until a second person agrees. Returns the answer for the requester. */
  hold(actor: Account, change: HeldChange): { approval: ApprovalRequest } {
    const { world } = this.platform
    const sameAs = ({ action, target, payload = {} }: HeldChange) => JSON.stringify([action, target.id, payload])
    // Several requests for the same change need only one decision, even from different people.
    const isWaiting = [...this.state.approvals.values()].some(
      (one) => one.status === 'PENDING' && sameAs(one) === sameAs(change),
    )
    if (isWaiting) throw conflict('Aynı istek zaten ikinci bir yetkilinin onayını bekliyor.')
    const approval: ApprovalState = {
      payload: {},
      ...change,
      id: world.newId(),
      status: 'PENDING',
      solo: false,
      requestedBy: actor.user.id,
      decidedBy: null,
      decisionNote: null,
      createdAt: world.now(),
    }
    this.state.approvals.set(approval.id, approval)
    this.log(actor, 'APPROVAL_REQUEST', change.target, { reason: change.reason, action: change.action })
    return { approval: this.approvalView(approval, actor) }
  }

  /** The request that a change of this target waits for. */
  pendingFor(type: Target['type'], id: string, viewer: Account): ApprovalRequest | null {
    const found = [...this.state.approvals.values()].find(
      ({ status, target }) => status === 'PENDING' && target.type === type && target.id === id,
    )
    return found ? this.approvalView(found, viewer) : null
  }

  approvalView(approval: ApprovalState, viewer: Account): ApprovalRequest {
    const { carryOut: _, dropped: __, about: ___, target, requestedBy, decidedBy, createdAt, ...plain } = approval
    const { world } = this.platform
    return {
      ...plain,
      targetType: target.type,
      targetId: target.id,
      targetLabel: target.label ?? null,
      requestedBy: userView(world, requestedBy),
      decidedBy: this.person(decidedBy),
      createdAt: world.iso(createdAt),
      expiresAt: world.iso(createdAt + APPROVAL_LIFETIME_MS),
      wouldBeSolo: requestedBy === viewer.user.id,
      canApprove: approval.status === 'PENDING' && this.objection(approval, viewer) === null,
    }
  }

  decide(approvalId: Snowflake, actor: Account, verdict: 'approve' | 'reject' | 'cancel', note: string | null) {
    const approval = this.state.approvals.get(approvalId)
    if (!approval) throw new Refusal(404, 'NOT_FOUND', 'İstek bulunamadı.')
    if (approval.status !== 'PENDING') throw conflict('Bu istek artık beklemiyor.')
    const isOwn = approval.requestedBy === actor.user.id
    const objection = verdict === 'cancel' ? (isOwn ? null : forbidden()) : this.objection(approval, actor)
    if (objection) throw objection

    const solo = verdict === 'approve' && isOwn
    const status = ({ approve: 'APPROVED', reject: 'REJECTED', cancel: 'CANCELLED' } as const)[verdict]
    // A change that has become impossible is refused, and its request stays open.
    if (verdict === 'approve') approval.carryOut()
    this.end(approval, status, { decidedBy: actor.user.id, decisionNote: note, solo })
    const action = `APPROVAL_${verdict.toUpperCase() as 'APPROVE' | 'REJECT' | 'CANCEL'}` as const
    this.log(actor, action, approval.target, { reason: note, action: approval.action, ...(solo && { solo }) })
  }

  private end(approval: ApprovalState, status: ApprovalStatus, fields: Partial<ApprovalState> = {}) {
    Object.assign(approval, fields, { status })
    if (status !== 'APPROVED') approval.dropped?.()
  }

  /** Why this person cannot decide, or null. If nobody else could, the one who asked may. */
  private objection(approval: ApprovalState, viewer: Account): Refusal | null {
    if (!decides(viewer)) return missingPermission('approvals.decide')
    if (concerns(approval, viewer)) {
      return forbidden('Seninle ilgili bir isteği sen onaylayamazsın.', 'CONFLICT_OF_INTEREST')
    }
    if (approval.requestedBy !== viewer.user.id) return null
    const others = [...this.platform.world.accounts.values()].filter(
      (account) => account !== viewer && decides(account) && !concerns(approval, account),
    )
    if (others.length === 0) return null
    return forbidden('Bu isteği başka bir yetkilinin onaylaması gerekiyor.', 'SECOND_PERSON_REQUIRED')
  }

  private expireApprovals() {
    for (const approval of this.state.approvals.values()) {
      if (approval.status !== 'PENDING' || approval.createdAt + APPROVAL_LIFETIME_MS > this.platform.now()) continue
      this.end(approval, 'EXPIRED')
      this.log(null, 'APPROVAL_EXPIRE', approval.target, { action: approval.action })
    }
  }
}

const decides = ({ user, backupCodes, deactivatedAt }: Account) =>
  backupCodes !== null && !deactivatedAt && hasStaffPermission(user.staffRole, 'approvals.decide')

const concerns = ({ target, about }: ApprovalState, { user }: Account) =>
  about?.includes(user.id) || ((target.type === 'USER' || target.type === 'WALLET') && target.id === user.id)

const chained = (before: string | undefined, record: AuditRecord) =>
  createHash('sha256')
    .update(`${before ?? ''}${JSON.stringify(record)}`)
    .digest('hex')
