/** Every family of the REST interface; a new one joins here. Fixed paths come before those with a parameter. */
import type { Family } from '../http'
import { account } from './account'
import { arena } from './arena'
import { attachments } from './attachments'
import { auth } from './auth'
import { automod } from './automod'
import { boardCards } from './boardCards'
import { boards } from './boards'
import { cases } from './cases'
import { channels } from './channels'
import { cinema } from './cinema'
import { communities } from './communities'
import { config } from './config'
import { connections } from './connections'
import { conversations } from './conversations'
import { credentials } from './credentials'
import { dataExport } from './dataExport'
import { emojis } from './emojis'
import { events } from './events'
import { home } from './home'
import { inbox } from './inbox'
import { invites } from './invites'
import { market } from './market'
import { members } from './members'
import { messages } from './messages'
import { notifications } from './notifications'
import { payments } from './payments'
import { profiles } from './profiles'
import { quests } from './quests'
import { recordings } from './recordings'
import { relationships } from './relationships'
import { reports } from './reports'
import { safety } from './safety'
import { search } from './search'
import { staff } from './staff'
import { staffArena } from './staffArena'
import { staffAutomod } from './staffAutomod'
import { staffCinema } from './staffCinema'
import { staffCommunities } from './staffCommunities'
import { staffContent } from './staffContent'
import { staffEconomy } from './staffEconomy'
import { staffGovernance } from './staffGovernance'
import { staffInboxes } from './staffInboxes'
import { staffIntegrations } from './staffIntegrations'
import { staffLetters } from './staffLetters'
import { staffMarket } from './staffMarket'
import { staffNotes } from './staffNotes'
import { staffPayments } from './staffPayments'
import { staffPlatform } from './staffPlatform'
import { staffPrivacy } from './staffPrivacy'
import { staffReports } from './staffReports'
import { staffUsers } from './staffUsers'
import { switches } from './switches'
import { threads } from './threads'
import { voice } from './voice'
import { wallet } from './wallet'
import { webhooks } from './webhooks'

/**
 * Importing a family is not enough: its routes exist only once it stands in this list and is
 * called with the app and the platform. The position matters as much as the presence, because
 * where a fixed path and a parameter path could both match a request, the fixed one has to be
 * registered first. Move an entry only after comparing its paths with those of the families it
 * passes. A family may also do more than add routes when it is called, as invites does by hooking
 * into the platform's clock, so each belongs here once.
 */
export const families: Family[] = [
  switches,
  config,
  auth,
  relationships,
  notifications,
  inbox,
  home,
  conversations,
  voice,
  recordings,
  cinema,
  market,
  payments,
  wallet,
  quests,
  account,
  credentials,
  connections,
  dataExport,
  profiles,
  communities,
  channels,
  members,
  reports,
  cases,
  automod,
  invites,
  safety,
  events,
  boards,
  boardCards,
  arena,
  staff,
  staffIntegrations,
  staffUsers,
  staffNotes,
  staffCommunities,
  staffPlatform,
  staffGovernance,
  staffLetters,
  staffCinema,
  staffInboxes,
  staffReports,
  staffAutomod,
  staffContent,
  staffPrivacy,
  staffMarket,
  staffEconomy,
  staffPayments,
  staffArena,
  emojis,
  webhooks,
  messages,
  threads,
  attachments,
  search,
]
