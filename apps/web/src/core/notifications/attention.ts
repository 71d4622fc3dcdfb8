/**
 * What the person looks at. The tab that shows notifications may be hidden behind another one, so the tabs of a browser
 * report to each other what they show while they have the focus.
 */

import type { Snowflake } from '@kelva/contract/records'
import { channelIdFromPath } from '../communities/communityLinks'

const TAB_CHANNEL = 'kelva-attention'

interface Attention {
  focused: boolean
  /** The state of the focused page. */
  activeChannelId: Snowflake | null
}

type TabMessage = { kind: 'ask' } | ({ kind: 'attention'; tab: string } & Attention)

const NOWHERE: Attention = { focused: false, activeChannelId: null }
const TAB = String(Math.random())

let activeChannelId: Snowflake | null = null
let channelBeside: Snowflake | null = null
let elsewhere: Attention & { tab?: string } = NOWHERE
let tabs: BroadcastChannel | null = null

/** The thread, channel or conversation that a page shows. */
export function activeChannelFromPath(path: string): Snowflake | null {
  const [, threadId] = /^\/c\/[^/]+\/\d+\/threads\/(\d+)/.exec(path) ?? []
  return threadId ?? channelIdFromPath(path)
}

export function isPageFocused(): boolean {
  return document.visibilityState === 'visible' && document.hasFocus()
}

const attentionHere = (): Attention =>
  isPageFocused() ? { focused: true, activeChannelId: activeChannelId ?? channelBeside } : NOWHERE

export function currentAttention(): Attention {
  const here = attentionHere()
  // Only one page can have the focus. A tab that crashed while it had it could not report that.
  if (here.focused) elsewhere = NOWHERE
  return here.focused ? here : elsewhere
}

const post = (message: TabMessage) => tabs?.postMessage(message)
const tell = () => post({ kind: 'attention', tab: TAB, ...attentionHere() })
const leave = () => post({ kind: 'attention', tab: TAB, ...NOWHERE })

/** Says which page this tab shows now. */
export function lookAtPage(path: string): void {
  activeChannelId = activeChannelFromPath(path)
  tell()
}

/** Reports that a page shows a channel beside its own content, such as a film. Returns the function that ends it. */
export function lookAtChannel(channelId: Snowflake): () => void {
  channelBeside = channelId
  tell()
  return () => {
    channelBeside = null
    tell()
  }
}

/** Returns the function that ends it. */
export function watchAttention(): () => void {
  if (typeof BroadcastChannel === 'undefined') return () => {}
  tabs = new BroadcastChannel(TAB_CHANNEL)
  tabs.onmessage = ({ data }: MessageEvent<TabMessage>) => {
    if (data.kind === 'ask') tell()
    else if (data.focused || data.tab === elsewhere.tab) elsewhere = data
  }
  post({ kind: 'ask' })
  window.addEventListener('focus', tell)
  window.addEventListener('blur', tell)
  window.addEventListener('pagehide', leave)
  return () => {
    leave()
    tabs?.close()
    tabs = null
    elsewhere = NOWHERE
    window.removeEventListener('focus', tell)
    window.removeEventListener('blur', tell)
    window.removeEventListener('pagehide', leave)
  }
}
