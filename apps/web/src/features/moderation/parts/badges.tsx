/*
 * Turns the severity, status and case type of moderation records into badges. Each component looks
 * up its colours in a table and takes its text from the moderation translations under the same
 * value.
 */
import type { ModerationCaseType, ReportSeverity, ReportStatus } from '@kelva/contract/moderation'
import { Badge, type BadgeTone } from '@kelva/ui'
import type { IconName } from '@kelva/ui/icons'
import { useModerationI18n } from './texts'

interface Look {
  tone: BadgeTone
  icon?: IconName
}

/**
 * The `Record` type demands an entry for each severity, so a value added to the contract fails the
 * type check until it has a look here. The same holds for the two tables below.
 */
const SEVERITY_LOOKS: Record<ReportSeverity, Look> = {
  critical: { tone: 'danger', icon: 'warning' },
  high: { tone: 'warning', icon: 'warning' },
  medium: { tone: 'accent' },
  low: { tone: 'outline' },
}

const STATUS_TONES: Record<ReportStatus, BadgeTone> = {
  OPEN: 'accent',
  REVIEWING: 'warning',
  ACTIONED: 'success',
  DISMISSED: 'neutral',
}

const CASE_LOOKS: Record<ModerationCaseType, Look> = {
  WARN: { tone: 'warning', icon: 'warning' },
  TIMEOUT: { tone: 'warning', icon: 'clock' },
  UNTIMEOUT: { tone: 'success', icon: 'check' },
  KICK: { tone: 'danger', icon: 'leave-call' },
  BAN: { tone: 'danger', icon: 'block' },
  UNBAN: { tone: 'success', icon: 'check' },
  MESSAGE_DELETE: { tone: 'neutral', icon: 'delete' },
  NOTE: { tone: 'accent', icon: 'edit' },
}

/**
 * Severity also goes into the class name, so styles can address each level; the values must
 * therefore stay in step with the stylesheet.
 */
export function SeverityBadge({ severity }: { severity: ReportSeverity }) {
  const { t } = useModerationI18n()
  return (
    <Badge {...SEVERITY_LOOKS[severity]} className={`mod-sev mod-sev--${severity}`}>
      {t(`severity.${severity}`)}
    </Badge>
  )
}

export function ReportStatusBadge({ status }: { status: ReportStatus }) {
  const { t } = useModerationI18n()
  return <Badge tone={STATUS_TONES[status]}>{t(`status.${status}`)}</Badge>
}

export function CaseTypeBadge({ type }: { type: ModerationCaseType }) {
  const { t } = useModerationI18n()
  return <Badge {...CASE_LOOKS[type]}>{t(`caseType.${type}`)}</Badge>
}
