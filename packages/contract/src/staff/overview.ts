/** How the platform is doing: the numbers that its staff look at first, and the state of what it runs on. */

import type { ReportReason } from '../moderation'
import type { IsoTime, Snowflake } from '../records'
import type { UserState } from './choices'
import type { StaffAuditAction, StaffPerson } from './governance'

export interface HealthQueue {
  queue: string
  waiting: number
  active: number
  delayed: number
  failed: number
}

/** GET /staff/system, as the answering server sees it. */
export interface SystemHealth {
  generatedAt: IsoTime
  api: {
    release: string | null
    environment: string
    /** The version of its runtime. */
    node: string
    uptimeSec: number
    gatewaySessions: number
    modes: Record<string, string>
  }
  database: {
    ok: boolean
    latencyMs: number | null
    sizeBytes: number | null
    migrations: number
    latestMigration: string | null
  }
  kv: { ok: boolean; latencyMs: number | null }
  /** The background process that computes the statistics. */
  worker: { healthy: boolean; lastRollupAt: IsoTime | null }
  voice: { enabled: boolean; available: boolean }
  push: boolean
  errorTracking: boolean
  desktop: { latestVersion: string | null; minVersion: string }
  backups: { local: IsoTime | null; offsite: IsoTime | null }
  /** Null where their counts cannot be read. */
  queues: HealthQueue[] | null
}

export interface StaffKpi {
  metric: string
  /** Null where the server has no figure. */
  value: number | null
  /** The value of the preceding period of the same length. */
  previous: number | null
  /** `average` for an average over the time. */
  kind: string
}

/** GET /staff/overview */
export interface StaffOverview {
  /** Days. */
  range: number
  /** When the daily numbers were worked out; null before the first time. */
  rolledUpAt: IsoTime | null
  /** Absent while active people have not been counted on earlier days. */
  activitySince?: string
  /** This and the lists at the end are null for people who may not see them. */
  health: SystemHealth | null
  live: {
    online: number
    openReports: number
    pendingApprovals: number
    overduePrivacyRequests: number
    newContact: number
    newFeedback: number
    suspendedUsers: number
    suspendedCommunities: number
  }
  kpis: StaffKpi[]
  /** One entry a day, oldest first. A metric without a number is absent. */
  series: { day: string; values: Record<string, number> }[]
  reportsByAge: { day: number; week: number; older: number }
  openReportsByReason: Partial<Record<ReportReason, number>>
  oldestOpenReport: { id: Snowflake; createdAt: IsoTime; reason: ReportReason } | null
  privacyDueSoon: number
  desktopVersions: { version: string; sessions: number }[]
  topCommunities:
    | {
        id: Snowflake
        name: string
        iconUrl: string | null
        iconArt: string | null
        memberCount: number
        messages: number
      }[]
    | null
  newestUsers: { user: StaffPerson; state: UserState; createdAt: IsoTime }[] | null
  recentAudit:
    | {
        id: string
        action: StaffAuditAction
        targetLabel?: string | null
        actor?: StaffPerson | null
        createdAt: IsoTime
      }[]
    | null
}
