/** The rules of a community, which judge what its members write before anybody else reads it. */
import {
  type AutoModOptions,
  evaluateAutoModTrigger,
  INVITE_HOSTS,
  PLATFORM_HOSTS,
  prepareTrigger,
  spamFingerprint,
} from '@kelva/contract/automodMatcher'
import type { GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import { countMentions } from '@kelva/contract/markup'
import {
  AUTOMOD_METADATA_DEFAULTS,
  type AutoModAction,
  type AutoModExecution,
  type AutoModMetadata,
  type AutoModRule,
} from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { postMessage } from '../posting'
import { Refusal } from '../refusals'
import { allows, communityRights, mayQuote, type Place } from '../rights'
import type { CommunityState, World } from '../state'
import { userView } from '../views'
import { timeOutMember } from './moderation'
import { enforcePlatformList } from './platformList'
import { withinLimit } from './timeLimit'

/** Where the local platform is found, beside the address at which the application may be served. */
const LOCAL_HOSTS = ['localhost', '127.0.0.1']
const KEPT_EXECUTIONS = 1000
const QUOTE_LENGTH = 1000

/** People who may write rules may read what these have caught, and are never caught. */
const managesRules = (world: World, community: CommunityState, userId: Snowflake) =>
  allows(communityRights(world, community, userId), 'MANAGE_COMMUNITY')

// ── Judging ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Prepared once for each rule; a changed rule is a new record, and so prepared again. */
const prepared = new WeakMap<AutoModRule, AutoModOptions>()

function optionsOf(rule: AutoModRule): AutoModOptions {
  const known = prepared.get(rule)
  if (known) return known
  const options = prepareTrigger(rule.trigger, rule.metadata)
  prepared.set(rule, options)
  return options
}

interface Writing {
  community: CommunityState
  authorId: Snowflake
  content: string
  /** An edited message does not count as a repetition. */
  isEdit: boolean
}

const ownHosts = ({ origin, siteAddress }: Platform) => {
  const { port } = new URL(origin)
  return [...PLATFORM_HOSTS, new URL(siteAddress).host, ...LOCAL_HOSTS.map((host) => `${host}:${port}`)]
}

/** What of the text trips the rule, or null. */
function judge(platform: Platform, rule: AutoModRule, writing: Writing): string | null {
  const { world } = platform
  const { trigger, metadata } = rule
  const { community, content } = writing
  if (trigger === 'SPAM') return isRepeated(world, { ...AUTOMOD_METADATA_DEFAULTS, ...metadata }, writing) ? '' : null
  const options = {
    ...optionsOf(rule),
    inviteHosts: [...INVITE_HOSTS, ...LOCAL_HOSTS],
    ownHosts: ownHosts(platform),
  }
  if (trigger === 'INVITE_LINK') {
    const own = [...world.invites.values()].filter(({ communityId }) => communityId === community.id)
    options.ownInviteCodes = own.map(({ code }) => code)
  }
  const message = { content, mentionCount: trigger === 'MENTION_SPAM' ? countMentions(content) : 0 }
  const find = () => evaluateAutoModTrigger(trigger, metadata, message, options)?.matched ?? null
  return options.regexes?.length ? withinLimit(find) : find()
}

/** Whether somebody writes the same too often within the rule's time, wherever in the community it is. */
function isRepeated(
  world: World,
  { duplicateLimit, duplicateWindowSec }: AutoModMetadata,
  { community, authorId, content, isEdit }: Writing,
): boolean {
  if (isEdit) return false
  const since = world.now() - duplicateWindowSec * 1000
  const fingerprint = spamFingerprint(content)
  let count = 1
  for (const list of world.messages.values()) {
    if (list[0]?.communityId !== community.id) continue
    for (let index = list.length - 1; index >= 0; index--) {
      const message = list[index]!
      if (Date.parse(message.createdAt) < since) break
      if (message.authorId === authorId && spamFingerprint(message.content) === fingerprint) count++
    }
  }
  return count > duplicateLimit
}

// ── What follows ────────────────────────────────────────────────────────────────────────────────────────────────────

function isExempt(rule: AutoModRule, { channel, id }: Place, roleIds: readonly Snowflake[]): boolean {
  const places = [id, channel?.id, channel?.parentId]
  return (
    rule.exemptRoles.some((roleId) => roleIds.includes(roleId)) ||
    rule.exemptChannels.some((channelId) => places.includes(channelId))
  )
}

/** A message that a rule has caught. */
interface Catch {
  rule: AutoModRule
  community: CommunityState
  place: Place
  authorId: Snowflake
  content: string
  matched: string
}

/**
 * Checks a text for a community against the platform's own list and then the community's rules. Throws when one of them
 * blocks it: with a code of its own and in both languages, so that the author learns why.
 */
export function enforceRules(platform: Platform, place: Place, authorId: Snowflake, content: string, isEdit = false) {
  const { world } = platform
  const { community } = place
  const author = community?.members.get(authorId)
  if (!community || !author || !content.trim()) return
  enforcePlatformList(platform, content)
  if (managesRules(world, community, authorId)) return
  const writing = { community, authorId, content }
  const caught = [...community.automodRules.values()].flatMap((rule): Catch[] => {
    if (!rule.enabled || isExempt(rule, place, author.roleIds)) return []
    const matched = judge(platform, rule, { ...writing, isEdit })
    return matched === null ? [] : [{ ...writing, rule, place, matched }]
  })
  let block: Refusal | undefined
  for (const one of caught) {
    for (const action of one.rule.actions) {
      if (action.type === 'BLOCK_MESSAGE') block ??= blocked(action.customMessage)
      if (carryOut(platform, one, action)) report(platform, one, action)
    }
  }
  if (block) throw block
}

const blocked = (customMessage?: string) => {
  const tr = customMessage || 'Mesajın bu topluluğun kurallarına takıldı ve gönderilmedi.'
  const en = customMessage || 'Your message goes against this community’s rules and was not sent.'
  return new Refusal(403, 'AUTOMOD_BLOCKED', tr, { details: { message: { tr, en } } })
}

/** Whether there was anything to do. */
function carryOut(platform: Platform, caught: Catch, action: AutoModAction): boolean {
  if (action.type === 'SEND_ALERT') return sendAlert(platform, caught, action.channelId)
  if (action.type === 'TIMEOUT') return timeOut(platform, caught, action.durationSec)
  return true
}

function sendAlert(platform: Platform, caught: Catch, channelId: Snowflake): boolean {
  const { rule, community, place, authorId, content } = caught
  // The channel may have been deleted since.
  if (platform.world.channels.get(channelId)?.communityId !== community.id) return false
  const name = community.members.get(authorId)?.nickname ?? userView(platform.world, authorId).displayName
  const where = place.thread?.name ?? place.channel?.name
  const quote = mayQuote(platform.world, place.id, channelId) && { description: content.slice(0, QUOTE_LENGTH) }
  postMessage(platform, channelId, null, {
    webhook: { id: rule.id, name: 'AutoMod', avatar: null },
    // Sent as a preview, which shows plain text, so that the caught text mentions nobody and links nowhere.
    embeds: [{ siteName: rule.name, title: `${name} · #${where}`, ...quote }],
  })
  return true
}

function timeOut(platform: Platform, { rule, community, authorId }: Catch, durationSec: number): boolean {
  const until = platform.now() + durationSec * 1000
  const known = community.members.get(authorId)?.timeoutUntil
  // A new timeout never shortens a longer one.
  if (known && Date.parse(known) >= until) return false
  timeOutMember(platform, community, null, authorId, platform.world.iso(until), { reason: rule.name })
  return true
}

/** Writes down what a rule did, for those who manage rules. */
function report(platform: Platform, { rule, community, place, authorId, matched }: Catch, action: AutoModAction) {
  const { world } = platform
  const execution: AutoModExecution = {
    id: world.newId(),
    communityId: community.id,
    ruleName: rule.name,
    userId: authorId,
    channelId: place.id,
    action: { type: action.type, ...(action.type === 'TIMEOUT' && { durationSec: action.durationSec }) },
    ...(matched && { matched }),
    createdAt: world.iso(),
  }
  community.automodExecutions = [...community.automodExecutions, execution].slice(-KEPT_EXECUTIONS)
  tellManagers(platform, community, 'AUTOMOD_ACTION_EXECUTION', execution)
  platform.log(community, null, `AUTOMOD_${action.type}`, authorId, { reason: rule.name })
}

export function tellManagers<Name extends GatewayEventName>(
  platform: Platform,
  community: CommunityState,
  event: Name,
  data: GatewayEvents[Name],
) {
  const managers = [...community.members.keys()].filter((userId) => managesRules(platform.world, community, userId))
  platform.gateway.send(managers, event, data)
}
