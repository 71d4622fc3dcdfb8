/** Messages from voice to the user. They wait here until the code that shows them has loaded. */

import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'

const MAX_QUEUED = 10

export interface VoiceNotice {
  kind:
    | 'unreachable'
    | 'join-error'
    | 'unsupported'
    | 'connect-failed'
    | 'disconnected'
    | 'mic-denied'
    | 'mic-unavailable'
    | 'camera-denied'
    | 'camera-unavailable'
    | 'moved'
    | 'screen-failed'
    | 'e2ee-error'
    | 'no-permission'
  channelId?: Snowflake | null
  error?: unknown
  message?: string
  [detail: string]: unknown
}

type NoticeListener = (notice: VoiceNotice) => void

let listeners: readonly NoticeListener[] = []
const useNoticeQueue = create<{ queued: readonly VoiceNotice[] }>()(() => ({ queued: [] }))

export function emitVoiceNotice(notice: VoiceNotice): void {
  if (listeners.length > 0) {
    for (const listener of listeners) listener(notice)
    return
  }
  const { queued } = useNoticeQueue.getState()
  if (queued.length < MAX_QUEUED) useNoticeQueue.setState({ queued: [...queued, notice] })
}

/** Hands over what was queued, to this listener alone, and every notice from now on. */
export function subscribeVoiceNotices(listener: NoticeListener): () => void {
  listeners = [...listeners, listener]
  const { queued } = useNoticeQueue.getState()
  if (queued.length > 0) {
    useNoticeQueue.setState({ queued: [] })
    for (const notice of queued) listener(notice)
  }
  return () => {
    listeners = listeners.filter((other) => other !== listener)
  }
}

export function useHasQueuedVoiceNotices(): boolean {
  return useNoticeQueue((state) => state.queued.length > 0)
}
