/** The errors of a draft, field by field: found here by the server's rules, or reported in its answer. */

import {
  checkRegexSafety,
  REGEX_CODES,
  REGEX_PROBLEMS,
  type RegexCode,
  type RegexProblem,
} from '@kelva/contract/automodMatcher'
import {
  type AutoModRuleBody,
  type AutoModRulePatch,
  autoModRuleCreateSchema,
  autoModRulePatchSchema,
} from '@kelva/contract/automodRequests'
import type { AutoModAction, AutoModMetadata } from '@kelva/contract/moderation'
import type { TFunction } from 'i18next'
import type { z } from 'zod'
import type { ApiError } from '../../../core/server/api'
import { buildRuleActions, buildRuleBody, buildRulePatch, metadataFieldValue, type RuleDraft } from './ruleDraft'

/** From top to bottom; `form` is for errors that belong to no field. */
export const RULE_FIELD_ORDER = [
  'name',
  'keywords',
  'regexes',
  'allowList',
  'mentionLimit',
  'domains',
  'duplicateLimit',
  'duplicateWindowSec',
  'actions',
  'customMessage',
  'alertChannelId',
  'timeoutSec',
  'exemptRoles',
  'exemptChannels',
  'form',
] as const
export type RuleField = (typeof RULE_FIELD_ORDER)[number]

export interface RuleFieldError {
  /** The key of its text. */
  code: string
  /** The invalid entry. */
  value?: string
  problem?: RegexProblem
  regexCode?: RegexCode
}

export type RuleErrors = Partial<Record<RuleField, RuleFieldError>>

/** For fields that can have only one error. */
const RULE_FIELD_ERRORS: Partial<Record<RuleField, string>> = {
  mentionLimit: 'mentionLimitRange',
  duplicateLimit: 'duplicateLimitRange',
  duplicateWindowSec: 'duplicateWindowRange',
  customMessage: 'customMessageTooLong',
  alertChannelId: 'alertChannelRequired',
  timeoutSec: 'timeoutRange',
  exemptRoles: 'tooManyRoles',
  exemptChannels: 'tooManyChannels',
}

/** Missing values. They are shown only after the user has tried to save. */
export const REQUIRED_CODES: ReadonlySet<string> = new Set([
  'nameRequired',
  'keywordsRequired',
  'domainsRequired',
  'actionRequired',
  'alertChannelRequired',
])

const LIST_ERRORS = {
  keywords: { entry: 'keywordTooLong', list: 'tooManyKeywords' },
  allowList: { entry: 'allowedTooLong', list: 'tooManyAllowed' },
  domains: { entry: 'domainInvalid', list: 'tooManyDomains' },
  regexes: { entry: 'regexProblem', list: 'tooManyRegexes' },
} as const

const ACTION_FIELDS = {
  BLOCK_MESSAGE: 'customMessage',
  SEND_ALERT: 'alertChannelId',
  TIMEOUT: 'timeoutSec',
} as const satisfies Record<AutoModAction['type'], RuleField>

// ── From an issue to a field ────────────────────────────────────────────────────────────────────────────────────────

interface Issue {
  path: readonly PropertyKey[]
  kind: 'too_big' | 'too_small' | 'custom' | 'other'
}

type Found = [RuleField, RuleFieldError]

const ownError = (field: RuleField): Found => [field, { code: RULE_FIELD_ERRORS[field] ?? 'invalid' }]

function metadataError({ path, kind }: Issue, draft: RuleDraft): Found {
  const [, field, position] = path as [string, keyof AutoModMetadata, number | undefined]
  if (!Object.hasOwn(LIST_ERRORS, field)) {
    return Object.hasOwn(RULE_FIELD_ERRORS, field) ? ownError(field as RuleField) : ['form', { code: 'invalid' }]
  }
  const list = field as keyof typeof LIST_ERRORS
  const codes = LIST_ERRORS[list]
  if (position === undefined) return [list, { code: kind === 'too_big' ? codes.list : 'invalid' }]
  // The position refers to the sent list, which has no blank entries.
  const value = metadataFieldValue(draft, list)[position] ?? ''
  if (list !== 'regexes') return [list, { code: codes.entry, value }]
  const check = checkRegexSafety(value)
  const problem = check.ok ? { problem: 'INVALID' as const } : { problem: check.problem, regexCode: check.code }
  return [list, { code: codes.entry, value, ...problem }]
}

function actionError({ path, kind }: Issue, actions: readonly AutoModAction[]): Found {
  const position = path[1]
  if (position === undefined) {
    const code = kind === 'too_small' ? 'actionRequired' : kind === 'custom' ? 'actionDuplicate' : 'invalid'
    return ['actions', { code }]
  }
  const action = actions[Number(position)]
  return ownError(action ? ACTION_FIELDS[action.type] : 'actions')
}

function mapIssue(issue: Issue, draft: RuleDraft, actions: readonly AutoModAction[]): Found {
  const [field] = issue.path
  if (field === 'name') return ['name', { code: issue.kind === 'too_big' ? 'nameTooLong' : 'nameRequired' }]
  if (field === 'metadata') return metadataError(issue, draft)
  if (field === 'actions') return actionError(issue, actions)
  if (field === 'exemptRoles' || field === 'exemptChannels') return ownError(field)
  return ['form', { code: 'invalid' }]
}

// ── Before it is sent ───────────────────────────────────────────────────────────────────────────────────────────────

export interface RuleValidation<Body> {
  ok: boolean
  body: Body
  errors: RuleErrors
}

function missingParts(draft: RuleDraft): RuleErrors {
  const isBlank = metadataFieldValue(draft, 'keywords').length === 0 && draft.regexes.length === 0
  if (draft.trigger === 'KEYWORD' && isBlank) return { keywords: { code: 'keywordsRequired' } }
  const blocksNothing = draft.linkMode === 'deny' && metadataFieldValue(draft, 'domains').length === 0
  if (draft.trigger === 'LINK' && blocksNothing) return { domains: { code: 'domainsRequired' } }
  return {}
}

const kindOf = (code: string): Issue['kind'] =>
  code === 'too_big' || code === 'too_small' || code === 'custom' ? code : 'other'

function validate<Body extends AutoModRulePatch>(
  schema: z.ZodType,
  body: Body,
  draft: RuleDraft,
): RuleValidation<Body> {
  const errors = missingParts(draft)
  const actions = body.actions ?? buildRuleActions(draft)
  for (const { path, code } of schema.safeParse(body).error?.issues ?? []) {
    const [field, error] = mapIssue({ path, kind: kindOf(code) }, draft, actions)
    if (!errors[field] || errors[field].code === 'invalid') errors[field] = error
  }
  return { ok: Object.keys(errors).length === 0, body, errors }
}

export const validateNewRule = (draft: RuleDraft): RuleValidation<AutoModRuleBody> =>
  validate(autoModRuleCreateSchema, buildRuleBody(draft), draft)

export const validateRuleChanges = (stored: RuleDraft, draft: RuleDraft): RuleValidation<AutoModRulePatch> =>
  validate(autoModRulePatchSchema, buildRulePatch(stored, draft), draft)

// ── After the platform has refused it ───────────────────────────────────────────────────────────────────────────────

interface ServerIssue {
  path: string
  message?: string
  problem?: string
}

const isServerIssue = (issue: Partial<ServerIssue> | null): issue is ServerIssue => typeof issue?.path === 'string'

const partsOf = (path: string) =>
  path
    .replace(/^\//, '')
    .split(/[/.]/)
    .map((part) => (/^\d+$/.test(part) ? Number(part) : part))

function serverIssueError({ path, message = '', problem = '' }: ServerIssue, draft: RuleDraft): Found {
  const kind = /too_big|at most|en fazla/i.test(message) ? 'too_big' : 'custom'
  const [field, error] = mapIssue({ path: partsOf(path), kind }, draft, buildRuleActions(draft))
  if (error.code !== 'regexProblem') return [field, error]
  const { code, value } = error
  const regexCode = REGEX_CODES.find((known) => known === problem)
  if (regexCode) {
    return [field, { code, value, regexCode, problem: REGEX_PROBLEMS[regexCode] }]
  }
  const named = Object.values(REGEX_PROBLEMS).find((name) => message.includes(name))
  return [field, named ? { code, value, problem: named } : error]
}

/** The fields that the server has refused; none when the failure has another reason. */
export function mapServerRuleErrors({ code, message, details }: ApiError, draft: RuleDraft): RuleErrors {
  const isAlertChannel = draft.sendAlert && details?.channelId === draft.alertChannelId
  if (code === 'UNKNOWN_ROLE') return { exemptRoles: { code: 'unknownRole' } }
  if (code === 'UNKNOWN_CHANNEL') {
    return { [isAlertChannel ? 'alertChannelId' : 'exemptChannels']: { code: 'unknownChannel' } }
  }
  if (code !== 'VALIDATION_ERROR' || !details) return {}
  if (Array.isArray(details)) {
    const found = details.filter(isServerIssue).map((issue) => serverIssueError(issue, draft))
    // Of several errors of a field the first one is kept.
    return Object.fromEntries(found.reverse())
  }
  const { field } = details
  if (field === 'metadata.keywords') return { keywords: { code: 'keywordsRequired' } }
  if (field === 'metadata.domains') return { domains: { code: 'domainsRequired' } }
  if (field) return Object.fromEntries([serverIssueError({ path: field, message }, draft)])
  return isAlertChannel ? { alertChannelId: { code: 'alertChannelType' } } : {}
}

/** `t` translates the safety texts. */
export function ruleErrorText(t: TFunction, { code, value = '', problem = 'INVALID', regexCode }: RuleFieldError) {
  if (code !== 'regexProblem') return t(`errors.${code}`, { value })
  return t('errors.regexProblem', {
    value,
    problem: t(regexCode ? `errors.regexCode.${regexCode}` : `errors.regex.${problem}`),
  })
}
