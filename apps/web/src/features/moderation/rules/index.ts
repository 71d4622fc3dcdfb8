/** What the safety settings show of a community's rules. */
export { AutoModFeed } from './AutoModFeed'
export { AutoModRuleEditor } from './AutoModRuleEditor'
export { AutoModRuleList } from './AutoModRuleList'
export { useAutoModRules } from './api'
export { useSafetyGatewayEvents } from './realtime'
