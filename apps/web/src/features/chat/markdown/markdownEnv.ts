import type { LocaleCode, Snowflake } from '@kelva/contract/records'
import { createContext, createElement, type ReactNode, useContext } from 'react'
import { knownNames } from '../../../core/markup/knownText'
import { type GatewayState, useGatewayStore } from '../../../core/realtime/store'
import { openGuardedLink } from '../../../shell/parts/linkGuard'

/** The data behind message text: names, colours, pictures, and the actions of clicks. */
export interface MarkdownEnv {
  /** The community whose nicknames apply. */
  communityId: Snowflake | null
  locale: LocaleCode
  resolveUser(id: Snowflake): { name: string } | undefined
  resolveRole(id: Snowflake): { name: string; color: string | null } | undefined
  resolveChannel(id: Snowflake): { name: string; communityId: Snowflake | null } | undefined
  /** The address of a community emoji's picture. */
  resolveEmoji(id: Snowflake): string | undefined
  /** `ask` when the link's text hides where it leads. Null where links lead nowhere. */
  openLink: ((url: string, ask: boolean) => void) | null
  onUserClick?(userId: Snowflake, chip: HTMLElement): void
  onChannelClick?(channelId: Snowflake, communityId: Snowflake | null): void
}

/**
 * An environment that looks names up when they are rendered. It can be kept as long as its screen: nothing in it
 * becomes outdated, and the text around it is not rendered again for every event.
 */
export function markdownEnv(
  readState: () => GatewayState,
  communityId: Snowflake | null,
  locale: LocaleCode,
  overrides: Partial<MarkdownEnv> = {},
): MarkdownEnv {
  const names = knownNames(communityId, readState)
  return {
    communityId,
    locale,
    resolveUser(id) {
      const name = names.user(id)
      return name ? { name } : undefined
    },
    resolveRole(id) {
      const role = readState().roles[id]
      return role && { name: names.role(id) ?? '', color: role.color }
    },
    resolveChannel(id) {
      const { channels, privateChannels } = readState()
      const channel = channels[id] ?? privateChannels[id]
      return channel && { name: names.channel(id) ?? '', communityId: channel.communityId }
    },
    resolveEmoji: (id) => emojiAddresses(readState()).get(id),
    openLink: openGuardedLink,
    ...overrides,
  }
}

const DEFAULT_ENV = markdownEnv(useGatewayStore.getState, null, 'tr')
const MarkdownEnvContext = createContext(DEFAULT_ENV)

export function MarkdownEnvProvider({ env, children }: { env: MarkdownEnv; children?: ReactNode }) {
  return createElement(MarkdownEnvContext.Provider, { value: env }, children)
}

export function useMarkdownEnv(): MarkdownEnv {
  return useContext(MarkdownEnvContext)
}

let emojiSource: Pick<GatewayState, 'communities' | 'communityOrder'> | null = null
let emojiIndex = new Map<Snowflake, string>()

/** Kept until the communities change: a page of messages may ask hundreds of times. */
function emojiAddresses({ communities, communityOrder }: GatewayState): ReadonlyMap<Snowflake, string> {
  if (emojiSource?.communities !== communities || emojiSource.communityOrder !== communityOrder) {
    emojiSource = { communities, communityOrder }
    emojiIndex = new Map()
    for (const emoji of communityOrder.flatMap((id) => communities[id]?.emojis ?? [])) {
      if (!emojiIndex.has(emoji.id)) emojiIndex.set(emoji.id, emoji.url)
    }
  }
  return emojiIndex
}
