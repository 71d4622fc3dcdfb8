/** The rules of a community, which judge what its members write before anybody else reads it. */
import { createContext, Script } from 'node:vm'
import {
  type AutoModOptions,
  evaluateAutoModTrigger,
  INVITE_HOSTS,
  prepareTrigger,
  spamFingerprint,
} from '../../apps/web/src/core/domain/automodMatcher'
import {
  AUTOMOD_METADATA_DEFAULTS,
  type AutoModAction,
  type AutoModExecution,
  type AutoModRule,
} from '../../apps/web/src/core/domain/moderation'
import { countMentions } from '../../apps/web/src/core/markup/grammar'
import type { Snowflake } from '../../apps/web/src/core/records'
import { timeOutMember } from './moderation'
import type { Platform } from './platform'
import { postMessage } from './posting'
import { Refusal } from './refusals'
import { allows, communityRights, type Place } from './rights'
import type { CommunityState, World } from './state'
import { userView } from './views'

/** For the expressions of one rule on one message. */
const EXPRESSION_LIMIT_MS = 100
const KEPT_EXECUTIONS = 1000
const QUOTE_LENGTH = 1000

/** Of those who may read what was caught. */
export const managesRules = (world: World, community: CommunityState, userId: Snowflake) =>
  allows(communityRights(world, community, userId), 'MANAGE_COMMUNITY')

// ── Judging ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Made once for each rule; a change puts another record in its place. */
const prepared = new WeakMap<AutoModRule, AutoModOptions>()

function optionsOf(rule: AutoModRule): AutoModOptions {
  const known = prepared.get(rule)
  if (known) return known
  const options = prepareTrigger(rule.trigger, rule.metadata)
  prepared.set(rule, options)
  return options
}

// The only way to stop an expression that has begun: everything that a script calls ends with the script's time.
const timed = createContext({ run: null as (() => unknown) | null })
const callRun = new Script('run()')

/** The result, or null when it took too long. */
function withinLimit<T>(run: () => T): T | null {
  timed.run = run
  try {
    return callRun.runInContext(timed, { timeout: EXPRESSION_LIMIT_MS }) as T
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ERR_SCRIPT_EXECUTION_TIMEOUT') return null
    throw error
  } finally {
    timed.run = null
  }
}

interface Writing {
  community: CommunityState
  authorId: Snowflake
  content: string
  /** Changed words repeat nothing. */
  isEdit: boolean
}

/** What of the text trips the rule, or null. */
function judge(world: World, rule: AutoModRule, { community, authorId, content, isEdit }: Writing): string | null {
  const { trigger, metadata } = rule
  if (trigger === 'SPAM') {
    const limits = { ...AUTOMOD_METADATA_DEFAULTS, ...metadata }
    if (isEdit) return null
    const since = world.now() - limits.duplicateWindowSec * 1000
    const repeated = countRepetitions(world, community.id, authorId, content, since) + 1
    return repeated > limits.duplicateLimit ? '' : null
  }
  const options = optionsOf(rule)
  const message = { content, mentionCount: trigger === 'MENTION_SPAM' ? countMentions(content) : 0 }
  const ownInviteCodes = [...world.invites.values()]
    .filter(({ communityId }) => communityId === community.id)
    .map(({ code }) => code)
  const inviteHosts = [...INVITE_HOSTS, new URL(world.origin || 'http://localhost').hostname]
  const find = () =>
    evaluateAutoModTrigger(trigger, metadata, message, { ...options, inviteHosts, ownInviteCodes })?.matched ?? null
  return options.regexes?.length ? withinLimit(find) : find()
}

/** How often somebody has written the same in a community since then, wherever it was. */
function countRepetitions(
  world: World,
  communityId: Snowflake,
  authorId: Snowflake,
  content: string,
  since: number,
): number {
  const fingerprint = spamFingerprint(content)
  let count = 0
  for (const list of world.messages.values()) {
    if (list[0]?.communityId !== communityId) continue
    for (let index = list.length - 1; index >= 0; index--) {
      const message = list[index]!
      if (Date.parse(message.createdAt) < since) break
      if (message.authorId === authorId && spamFingerprint(message.content) === fingerprint) count++
    }
  }
  return count
}

// ── What follows ────────────────────────────────────────────────────────────────────────────────────────────────────

function isExempt(rule: AutoModRule, { channel, id }: Place, roleIds: readonly Snowflake[]): boolean {
  const places = [id, channel?.id, channel?.parentId]
  return (
    rule.exemptRoles.some((roleId) => roleIds.includes(roleId)) ||
    rule.exemptChannels.some((channelId) => places.includes(channelId))
  )
}

/**
 * Runs the rules of a community over what somebody is about to write there. Throws when one of them blocks it: with a code
 * of its own and in both languages, so that whoever wrote it learns why.
 */
export function enforceRules(platform: Platform, place: Place, authorId: Snowflake, content: string, isEdit = false) {
  const { world } = platform
  const { community } = place
  const author = community?.members.get(authorId)
  if (!community || !author || !content.trim() || managesRules(world, community, authorId)) return
  const caught = [...community.automodRules.values()].flatMap((rule) => {
    if (!rule.enabled || isExempt(rule, place, author.roleIds)) return []
    const matched = judge(world, rule, { community, authorId, content, isEdit })
    return matched === null ? [] : [{ rule, matched }]
  })
  const actions = caught.flatMap(({ rule, matched }) => rule.actions.map((action) => ({ rule, matched, action })))
  for (const { rule, matched, action } of actions) {
    if (action.type === 'SEND_ALERT') sendAlert(platform, community, rule, action.channelId, place, authorId, content)
    if (action.type === 'TIMEOUT') timeOut(platform, community, rule, authorId, action.durationSec)
    report(platform, community, { rule, matched, action, channelId: place.id, authorId })
  }
  const block = actions.map(({ action }) => action).find((action) => action.type === 'BLOCK_MESSAGE')
  if (block) throw blocked(block.customMessage)
}

const blocked = (customMessage?: string) => {
  const tr = customMessage || 'Mesajın bu topluluğun kurallarına takıldı ve gönderilmedi.'
  const en = customMessage || 'Your message goes against this community’s rules and was not sent.'
  return new Refusal(403, 'AUTOMOD_BLOCKED', tr, { details: { message: { tr, en } } })
}

function sendAlert(
  platform: Platform,
  community: CommunityState,
  rule: AutoModRule,
  alertChannelId: Snowflake,
  place: Place,
  authorId: Snowflake,
  content: string,
) {
  if (platform.world.channels.get(alertChannelId)?.communityId !== community.id) return
  const name = community.members.get(authorId)?.nickname ?? userView(platform.world, authorId).displayName
  const where = place.thread?.name ?? place.channel?.name
  // As a preview it is plain text: what was caught mentions nobody and leads nowhere.
  const embed = { siteName: rule.name, title: `${name} · #${where}`, description: content.slice(0, QUOTE_LENGTH) }
  postMessage(platform, alertChannelId, null, {
    webhook: { id: rule.id, name: 'AutoMod', avatar: null },
    embeds: [embed],
  })
}

function timeOut(
  platform: Platform,
  community: CommunityState,
  rule: AutoModRule,
  userId: Snowflake,
  durationSec: number,
) {
  const until = platform.now() + durationSec * 1000
  const known = community.members.get(userId)?.timeoutUntil
  if (known && Date.parse(known) >= until) return
  timeOutMember(platform, community, null, userId, platform.world.iso(until), { reason: rule.name })
}

interface Deed {
  rule: AutoModRule
  matched: string
  action: AutoModAction
  channelId: Snowflake
  authorId: Snowflake
}

/** Writes down what a rule did, for those who manage rules. */
function report(platform: Platform, community: CommunityState, { rule, matched, action, channelId, authorId }: Deed) {
  const { world } = platform
  const execution: AutoModExecution = {
    id: world.newId(),
    communityId: community.id,
    ruleName: rule.name,
    userId: authorId,
    channelId,
    action: { type: action.type, ...(action.type === 'TIMEOUT' && { durationSec: action.durationSec }) },
    ...(matched && { matched }),
    createdAt: world.iso(),
  }
  community.automodExecutions = [...community.automodExecutions, execution].slice(-KEPT_EXECUTIONS)
  tellManagers(platform, community, 'AUTOMOD_ACTION_EXECUTION', execution)
  platform.log(community, null, `AUTOMOD_${action.type}`, authorId, { reason: rule.name })
}

export function tellManagers(platform: Platform, community: CommunityState, event: string, data: object) {
  const managers = [...community.members.keys()].filter((userId) => managesRules(platform.world, community, userId))
  platform.gateway.send(managers, event, data)
}
