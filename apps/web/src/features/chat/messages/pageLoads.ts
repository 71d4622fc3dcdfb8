import type { ServerMessage, Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { MessageWindow } from '../../../core/messages/window'

export type WindowChange = (window: MessageWindow) => MessageWindow

/** `latest` and `around` fill a window afresh, `before` and `after` lengthen it. */
export type PageMode = 'latest' | 'around' | 'before' | 'after'

/** A page on its way, and the changes that it may not know of yet. */
export interface PageLoad {
  mode: PageMode
  missed: WindowChange[]
}

interface ChannelLoads {
  open: Set<PageLoad>
  /** Changes of the channel, for code that has to apply them later. */
  collected: Set<WindowChange[]>
  /** The outermost messages that came with a page. What arrives live may lie beyond a gap, so paging starts here. */
  edges: { before?: Snowflake; after?: Snowflake }
}

const fillsAfresh = (mode: PageMode) => mode === 'latest' || mode === 'around'

/** Keeps track of the pages being loaded, so that late answers are recognised and events meanwhile are not lost. */
export function createPageLoads() {
  const channels = new Map<Snowflake, ChannelLoads>()

  function loadsOf(channelId: Snowflake): ChannelLoads {
    const loads = channels.get(channelId) ?? { open: new Set(), collected: new Set(), edges: {} }
    channels.set(channelId, loads)
    return loads
  }

  return {
    /** Begins a load. A window is filled by the youngest load only, so an older one is given up. */
    begin(channelId: Snowflake, mode: PageMode): PageLoad {
      const { open } = loadsOf(channelId)
      for (const load of open) {
        if (fillsAfresh(mode) && fillsAfresh(load.mode)) open.delete(load)
      }
      const load: PageLoad = { mode, missed: [] }
      open.add(load)
      return load
    },

    /** Collects the changes of a channel from now on, until `stop`. */
    collectChanges(channelId: Snowflake): { changes: readonly WindowChange[]; stop: () => void } {
      const { collected } = loadsOf(channelId)
      const changes: WindowChange[] = []
      collected.add(changes)
      return { changes, stop: () => void collected.delete(changes) }
    },

    /** Takes in the answer; false when it comes too late to be shown. */
    complete(channelId: Snowflake, load: PageLoad, page: readonly ServerMessage[]): boolean {
      const loads = channels.get(channelId)
      if (!loads?.open.delete(load)) return false
      if (fillsAfresh(load.mode)) {
        // Pages asked for beside the replaced items would leave a hole beside the new ones.
        loads.open.clear()
        loads.edges = {}
      }
      const ids = page.map((message) => message.id).sort(compareIdStrings)
      if (load.mode !== 'after') loads.edges.before = ids.at(0) ?? loads.edges.before
      if (load.mode !== 'before') loads.edges.after = ids.at(-1) ?? loads.edges.after
      return true
    },

    /** Ends a failed load; false when nobody waits for it any more. */
    fail: (channelId: Snowflake, load: PageLoad): boolean => channels.get(channelId)?.open.delete(load) ?? false,

    /** Whether a page around some message is on its way. */
    isJumping: (channelId: Snowflake): boolean =>
      [...(channels.get(channelId)?.open ?? [])].some(({ mode }) => mode === 'around'),

    /** Cancels the load of the page around some message; its answer would come too late. */
    endJump(channelId: Snowflake): void {
      const open = channels.get(channelId)?.open
      for (const load of open ?? []) if (load.mode === 'around') open!.delete(load)
    },

    edge: (channelId: Snowflake, side: 'before' | 'after') => channels.get(channelId)?.edges[side],

    /** The window has lost what lay before a message. */
    startAt(channelId: Snowflake, messageId: Snowflake): void {
      loadsOf(channelId).edges.before = messageId
    },

    /** Remembers a change for every page on its way, which may be older than the change. */
    record(channelId: Snowflake, change: WindowChange): void {
      const loads = channels.get(channelId)
      for (const load of loads?.open ?? []) load.missed.push(change)
      for (const changes of loads?.collected ?? []) changes.push(change)
    },

    forget: (channelId: Snowflake) => void channels.delete(channelId),
    forgetAll: () => channels.clear(),
  }
}
