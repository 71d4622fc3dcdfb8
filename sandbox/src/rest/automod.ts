/** The rules of communities and what they did. */

import { autoModRuleCreateSchema, autoModRulePatchSchema } from '@kelva/contract/automodRequests'
import { AUTOMOD_LIMITS, type AutoModRule } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { z } from 'zod'
import { bodyWithIssues, type Family, id, me, pageLimit, param, query } from '../http'
import { tellManagers } from '../moderation/automod'
import { invalid, limitReached, Refusal, unknown } from '../refusals'
import { requireCommunity } from '../rights'
import type { CommunityState, World } from '../state'

/**
 * Serves the endpoints that list, create, change and delete a community's automod rules and read
 * what the rules did. Each handler first calls enter, which demands MANAGE_COMMUNITY and yields
 * the community whose automodRules map the handlers work on. Creating and changing validate the
 * body, then its targets and purpose, and store the rule only when nothing was refused. After the
 * map is changed, tellManagers is called and the administration log gets an entry. The executions
 * endpoint only reads and pages through community.automodExecutions.
 */
const ALERT_CHANNEL_TYPES = ['TEXT', 'ANNOUNCEMENT']

/** What the log of the administration says of a rule. */
const named = ({ name }: AutoModRule) => ({ name })

/**
 * The patch shape serves both writers. Creating passes its full rule through the same check, and
 * an absent field simply means there is nothing to check.
 */
type RuleChange = z.infer<typeof autoModRulePatchSchema>

/** What a change adds to a rule must exist. What the rule already names may have been deleted meanwhile. */
function requireTargets(world: World, community: CommunityState, { actions, exemptRoles, exemptChannels }: RuleChange) {
  // A channel that does not exist and one of another community get the same refusal, since an
  // undefined channel never matches the community's id. The details carry the id, so the caller
  // can tell which of several channels was meant.
  const requireChannel = (channelId: Snowflake) => {
    const channel = world.channels.get(channelId)
    if (channel?.communityId === community.id) return channel
    const { status, code, message } = unknown('CHANNEL')
    throw new Refusal(status, code, message, { details: { channelId } })
  }
  if (exemptRoles?.some((roleId) => !community.roles.has(roleId))) throw unknown('ROLE')
  exemptChannels?.forEach(requireChannel)
  // Only SEND_ALERT actions name a channel here. It must belong to the community and also be of
  // one of the ALERT_CHANNEL_TYPES.
  for (const action of actions ?? []) {
    if (action.type !== 'SEND_ALERT') continue
    const { channelId } = action
    if (ALERT_CHANNEL_TYPES.includes(requireChannel(channelId).type)) continue
    const message = 'Uyarı kanalı bir metin veya duyuru kanalı olmalı.'
    throw new Refusal(400, 'VALIDATION_ERROR', message, { details: { channelId } })
  }
}

/**
 * Refuses a rule that could match nothing. KEYWORD needs at least one keyword or one regex, and
 * empty lists count as absent. LINK needs a domain unless linkMode is 'allow', so a missing
 * linkMode needs one too.
 */
function requirePurpose({ trigger, metadata }: Pick<AutoModRule, 'trigger' | 'metadata'>) {
  const { keywords, regexes, domains, linkMode } = metadata
  if (trigger === 'KEYWORD' && !keywords?.length && !regexes?.length) {
    throw invalid('En az bir anahtar kelime veya düzenli ifade ekle.', 'metadata.keywords')
  }
  if (trigger === 'LINK' && linkMode !== 'allow' && !domains?.length) {
    throw invalid('Engellenecek en az bir alan adı gir.', 'metadata.domains')
  }
}

export const automod: Family = (app, platform) => {
  const enter = (communityId: Snowflake, userId: Snowflake) =>
    requireCommunity(platform.world, communityId, userId, 'MANAGE_COMMUNITY').community

  const requireRule = (community: CommunityState, ruleId: Snowflake): AutoModRule => {
    const rule = community.automodRules.get(ruleId)
    if (!rule) throw unknown('AUTOMOD_RULE')
    return rule
  }

  app.get('/communities/:id/automod/rules', (c) =>
    c.json([...enter(param(c, 'id'), me(c).user.id).automodRules.values()]),
  )

  app.post('/communities/:id/automod/rules', async (c) => {
    const { id: userId } = me(c).user
    const community = enter(param(c, 'id'), userId)
    const given = await bodyWithIssues(c, autoModRuleCreateSchema)
    // Counted before the new rule is stored, so the comparison includes equality: a community that
    // already holds exactly the limit gets no further rule.
    if (community.automodRules.size >= AUTOMOD_LIMITS.rulesPerCommunity) {
      throw limitReached(AUTOMOD_LIMITS.rulesPerCommunity)
    }
    requireTargets(platform.world, community, given)
    requirePurpose(given)
    const rule: AutoModRule = { id: platform.world.newId(), communityId: community.id, ...given }
    community.automodRules.set(rule.id, rule)
    tellManagers(platform, community, 'AUTOMOD_RULE_CREATE', rule)
    platform.log(community, userId, 'AUTOMOD_RULE_CREATE', rule.id, { after: named(rule) })
    return c.json(rule)
  })

  app.patch('/communities/:id/automod/rules/:ruleId', async (c) => {
    const { id: userId } = me(c).user
    const community = enter(param(c, 'id'), userId)
    const before = requireRule(community, param(c, 'ruleId'))
    const given = await bodyWithIssues(c, autoModRulePatchSchema)
    requireTargets(platform.world, community, given)
    // Builds a new object, so before keeps the old name for the log. Metadata is merged one level
    // deeper: stored { keywords: ['a'], regexes: ['b'] } patched with { keywords: ['c'] } becomes
    // { keywords: ['c'], regexes: ['b'] }. Other fields, such as actions, are replaced whole.
    const rule: AutoModRule = { ...before, ...given, metadata: { ...before.metadata, ...given.metadata } }
    // The merged rule is judged, not the patch alone. Emptying keywords is accepted as long as the
    // stored regexes still give the rule something to match.
    if (given.metadata) requirePurpose(rule)
    community.automodRules.set(rule.id, rule)
    tellManagers(platform, community, 'AUTOMOD_RULE_UPDATE', rule)
    platform.log(community, userId, 'AUTOMOD_RULE_UPDATE', rule.id, { before: named(before), after: named(rule) })
    return c.json(rule)
  })

  app.delete('/communities/:id/automod/rules/:ruleId', (c) => {
    const { id: userId } = me(c).user
    const community = enter(param(c, 'id'), userId)
    const rule = requireRule(community, param(c, 'ruleId'))
    community.automodRules.delete(rule.id)
    // The rule is gone from the map by now, so the event carries just the two ids needed to drop
    // it.
    tellManagers(platform, community, 'AUTOMOD_RULE_DELETE', { id: rule.id, communityId: community.id })
    platform.log(community, userId, 'AUTOMOD_RULE_DELETE', rule.id, { before: named(rule) })
    return c.body(null, 204)
  })

  app.get('/communities/:id/automod/executions', (c) => {
    const community = enter(param(c, 'id'), me(c).user.id)
    const { before, limit } = query(c, z.object({ before: id.optional(), limit: pageLimit() }))
    // The cursor itself is excluded, so the last id of one page can be sent as before to get the
    // next one.
    const older = community.automodExecutions.filter((one) => !before || compareIdStrings(one.id, before) < 0)
    // Relies on executions being stored oldest first. With ids 1 to 5, before 5 and limit 2, older
    // is 1, 2, 3, 4, the slice takes 3, 4 and the answer is 4, 3.
    return c.json({ executions: older.slice(-limit).reverse() })
  })
}
