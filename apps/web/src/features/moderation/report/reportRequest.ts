/** The request of a report, and the texts of its errors. */

import type { ReportReason } from '@kelva/contract/moderation'
import type { ReportRequest } from '@kelva/contract/moderationRequests'
import type { TFunction } from 'i18next'
import type { ReportTarget } from '../../../core/frame/shellStores'
import { ApiError } from '../../../core/server/api'

const RETRY_AFTER_SECONDS = 3600

const UNKNOWN_TARGETS: Partial<Record<string, string>> = {
  UNKNOWN_MESSAGE: 'unknownMessage',
  UNKNOWN_USER: 'unknownUser',
  UNKNOWN_COMMUNITY: 'unknownCommunity',
}

export function buildReportBody(target: ReportTarget, reason: ReportReason, text: string): ReportRequest {
  const details = text.trim()
  switch (target.kind) {
    // The server knows where a message was written.
    case 'message':
      return { targetType: 'MESSAGE', targetId: target.message.id, reason, details }
    case 'community':
      return { targetType: 'COMMUNITY', targetId: target.community.id, reason, details }
    case 'user': {
      const place = target.communityId ? { communityId: target.communityId } : {}
      return { targetType: 'USER', targetId: target.user.id, reason, details, ...place }
    }
  }
}

/** Why a report was refused; `otherwise` handles errors that every request may have. */
export function reportErrorText(error: unknown, t: TFunction, otherwise: (error: unknown) => string): string {
  if (!(error instanceof ApiError)) return otherwise(error)
  if (error.code === 'RATE_LIMITED') {
    const seconds = error.retryAfter ?? RETRY_AFTER_SECONDS
    return t('report.errors.rateLimited', { minutes: Math.max(1, Math.ceil(seconds / 60)) })
  }
  const key = UNKNOWN_TARGETS[error.code]
  return key ? t(`report.errors.${key}`) : otherwise(error)
}
