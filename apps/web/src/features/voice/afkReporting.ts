import { AFK_HIDDEN_DELAY_MS } from '@kelva/contract/limits'
import { GatewayOp } from '@kelva/contract/protocol'

const CHANNEL_NAME = 'kelva-afk'
const RECHECK_MS = 6000
const ANNOUNCE_MS = 5000

type TabMessage = { kind: 'visible' | 'afk' | 'back' }

interface AfkReportingOptions {
  send: (op: number, data: unknown) => void
  /** Registers a callback for every new or resumed gateway connection; returns a function that removes it. */
  onReconnect: (callback: () => void) => () => void
  doc?: Document
  /** Touch devices suspend hidden pages soon, so they report at once. */
  coarse?: boolean
  now?: () => number
}

/**
 * Reports to the server when the user has no visible tab of the application, and when one is visible again. Returns the
 * function that ends it.
 */
export function startAfkReporting({
  send,
  onReconnect,
  doc = document,
  coarse = matchMedia('(pointer: coarse)').matches,
  now = Date.now,
}: AfkReportingOptions): () => void {
  const hiddenDelay = coarse ? 0 : AFK_HIDDEN_DELAY_MS
  const tabs = typeof BroadcastChannel === 'undefined' ? null : new BroadcastChannel(CHANNEL_NAME)
  const tell = (kind: TabMessage['kind']) => tabs?.postMessage({ kind } satisfies TabMessage)
  const isVisible = () => doc.visibilityState === 'visible'
  const report = () => send(GatewayOp.PRESENCE_UPDATE, { afk })
  const reportAgain = () => {
    if (mayCountAsAway) report()
    mayCountAsAway = afk
  }
  // An older tab, which may be asleep by now, may have reported an absence that this one ends.
  let afk = isVisible()
  /** The server may still count the user as away, since a report is lost while the connection is down. */
  let mayCountAsAway = false
  let othersVisibleAt = 0
  let checkTimer: ReturnType<typeof setTimeout> | undefined

  const setAfk = (value: boolean) => {
    if (value === afk) return
    afk = value
    mayCountAsAway = true
    report()
    tell(afk ? 'afk' : 'back')
  }
  const scheduleCheck = (delay: number) => {
    clearTimeout(checkTimer)
    checkTimer = setTimeout(check, delay)
  }
  const check = () => {
    if (isVisible()) return
    if (now() - othersVisibleAt < RECHECK_MS) scheduleCheck(RECHECK_MS)
    else setAfk(true)
  }
  const onVisibilityChange = () => {
    if (!isVisible()) return scheduleCheck(hiddenDelay)
    clearTimeout(checkTimer)
    tell('visible')
    setAfk(false)
  }

  if (tabs) {
    tabs.onmessage = ({ data }: MessageEvent<TabMessage>) => {
      if (data.kind === 'visible') othersVisibleAt = now()
      else {
        afk = data.kind === 'afk'
        mayCountAsAway = true
      }
      // The message was sent just before this tab became visible.
      if (data.kind === 'afk' && isVisible()) setAfk(false)
    }
  }
  doc.addEventListener('visibilitychange', onVisibilityChange)
  const announceTimer = setInterval(() => isVisible() && tell('visible'), ANNOUNCE_MS)
  const removeOnReconnect = onReconnect(reportAgain)
  if (isVisible()) setAfk(false)
  else scheduleCheck(hiddenDelay)

  return () => {
    clearTimeout(checkTimer)
    clearInterval(announceTimer)
    removeOnReconnect()
    doc.removeEventListener('visibilitychange', onVisibilityChange)
    tabs?.close()
  }
}
