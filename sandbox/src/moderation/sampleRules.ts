/** The rules of the sample world's busiest community, and what they have caught lately. */
import { DAY_MS } from '@kelva/contract/durations'
import type { AutoModRule } from '@kelva/contract/moderation'
import { channelNamed } from '../founding'
import type { Account, CommunityState, World } from '../state'
import type { SampleName } from '../world'

type RuleFields = Pick<AutoModRule, 'name' | 'trigger' | 'actions'> & Partial<AutoModRule>

export function writeRules(
  world: World,
  people: Record<SampleName, Account>,
  community: CommunityState,
  start: number,
) {
  const addRule = (fields: RuleFields, ago: number): AutoModRule => {
    const rule = {
      id: world.newId(start - ago),
      communityId: community.id,
      metadata: {},
      exemptRoles: [],
      exemptChannels: [],
      enabled: true,
      ...fields,
    }
    community.automodRules.set(rule.id, rule)
    return rule
  }
  const actions: AutoModRule['actions'] = [{ type: 'BLOCK_MESSAGE' }]
  addRule({ name: 'Davet bağlantısı filtresi', trigger: 'INVITE_LINK', actions }, 40 * DAY_MS)
  const fraud = addRule(
    {
      name: 'Dolandırıcılık',
      trigger: 'KEYWORD',
      metadata: { keywords: ['hesap satılık', 'şifreni gönder*'], allowList: [] },
      actions: [
        { type: 'BLOCK_MESSAGE', customMessage: 'Burada hesap alıp satmıyoruz, kimse de şifreni sormaz.' },
        { type: 'SEND_ALERT', channelId: channelNamed(world, community, 'yönetim').id },
      ],
    },
    20 * DAY_MS,
  )
  community.automodExecutions = fraud.actions.map(({ type }) => ({
    id: world.newId(start - DAY_MS),
    communityId: community.id,
    ruleName: fraud.name,
    userId: people.burak.user.id,
    channelId: channelNamed(world, community, 'genel').id,
    action: { type },
    matched: 'hesap satilik',
    createdAt: world.iso(start - DAY_MS),
  }))
}
