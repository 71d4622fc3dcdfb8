/** The contract between a conversation's view and everything shown inside it. */

import type { MessageAuthor, MessageRecord, Snowflake } from '@kelva/contract/records'
import type { MenuEntry } from '@kelva/ui'
import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react'

/** The actions on messages. Each reports its own failure. */
export interface ChatActions {
  reply(message: MessageRecord): void
  /** Opens the editor on a message; null closes it. */
  edit(messageId: Snowflake | null): void
  /** Resolves to whether the new text was saved. */
  saveEdit(message: MessageRecord, content: string): Promise<boolean>
  /** Resolves when the message is deleted, or at once when the user is asked first. */
  remove(message: MessageRecord, withoutAsking: boolean): Promise<void>
  react(message: MessageRecord, emojiKey: string): void
  /** Opens the emoji picker at an element, or at a part inside of it. */
  openReactionPicker(message: MessageRecord, anchor: HTMLElement, part?: HTMLElement | null): void
  jump(messageId: Snowflake): void
  markUnread(message: MessageRecord): void
  togglePin(message: MessageRecord): void
  copyText(message: MessageRecord): void
  copyLink(message: MessageRecord): void
  copyId(message: MessageRecord): void
  openMedia(messageId: Snowflake, attachmentId: Snowflake): void
  openPins(): void
  retry(message: MessageRecord): void
  discard(message: MessageRecord): void
  userClick(userId: Snowflake, anchor: HTMLElement): void
  userMenu(user: MessageAuthor, anchor: HTMLElement): MenuEntry[]
  startThread(message: MessageRecord): void
  openThread(threadId: Snowflake): void
  /** Without options the vote is withdrawn. */
  vote(message: MessageRecord, optionIds: number[]): void
  endPoll(message: MessageRecord): void
  crosspost(message: MessageRecord): void
}

export const ChatActionsContext = createContext<ChatActions | null>(null)

export function useChatActions(): ChatActions {
  const actions = useContext(ChatActionsContext)
  if (!actions) throw new Error('useChatActions must be used inside a chat view')
  return actions
}

/** Returns the same object for the life of the view; its entries call the newest actions. So no row renders again. */
export function useLastingActions(current: ChatActions): ChatActions {
  const latest = useRef(current)
  useLayoutEffect(() => {
    latest.current = current
  })
  const [lasting] = useState(() => {
    const names = Object.keys(current) as (keyof ChatActions)[]
    const entries = names.map((name) => [name, (...args: never[]) => (latest.current[name] as Action)(...args)])
    return Object.fromEntries(entries) as ChatActions
  })
  return lasting
}

type Action = (...args: never[]) => unknown

/** Offered by a page with a player: messages written during a film carry its current time. */
export interface MediaStamp {
  /** The composer's switch that arms a stamp. */
  tool: ReactNode
  /** Shown by the composer while a stamp is armed. */
  notice: ReactNode
  /** Returns the player's position in ms if a stamp is armed, and disarms it. */
  takeStamp(): number | undefined
  openStamp(ms: number): void
}

export const MediaStampContext = createContext<MediaStamp | null>(null)
