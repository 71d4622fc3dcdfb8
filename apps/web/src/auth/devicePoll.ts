import { useEffect, useRef } from 'react'
import { desktopBridge } from '../core/host/config'
import { ApiError } from '../core/server/api'
import { pollDevice } from './api'
import type { DevicePollStatus, SessionOutcome } from './records'

export const DEVICE_POLL_MAX_BACKOFF_MS = 15_000
/** The wait continues for this long after the link has expired: the last approval may still be on its way. */
export const DEVICE_EXPIRY_GRACE_MS = 60_000
const MIN_BACKOFF_MS = 1000
const DEFAULT_RETRY_AFTER_S = 5

export type DevicePollResult =
  | { type: 'session'; outcome: SessionOutcome }
  | { type: 'expired'; reason?: string | null }
  | { type: 'error'; error: ApiError }
  | { type: 'aborted' }

export interface DevicePollOptions {
  signal: AbortSignal
  pollIntervalMs: number
  /** Asked before each poll, since a new link runs longer. */
  expiresAt: () => number
  poll: (signal: AbortSignal) => Promise<SessionOutcome | DevicePollStatus>
  sleep?: (ms: number, signal: AbortSignal) => Promise<void>
  now?: () => number
}

/** Resolves after the time, or at once when the signal fires. Never rejects. */
export function abortableSleep(ms: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal.aborted) return resolve()
    const wake = () => {
      clearTimeout(timer)
      signal.removeEventListener('abort', wake)
      resolve()
    }
    const timer = setTimeout(wake, ms)
    signal.addEventListener('abort', wake)
  })
}

/** Asks until the new device is approved, the link has run out or the server refuses. */
export async function pollDeviceChallenge({
  signal,
  pollIntervalMs,
  expiresAt,
  poll,
  sleep = abortableSleep,
  now = Date.now,
}: DevicePollOptions): Promise<DevicePollResult> {
  let failures = 0
  while (!signal.aborted) {
    if (now() > expiresAt() + DEVICE_EXPIRY_GRACE_MS) return { type: 'expired' }
    let wait = pollIntervalMs
    try {
      const answer = await poll(signal)
      if (signal.aborted) break
      failures = 0
      if ('kind' in answer) return { type: 'session', outcome: answer }
      if (answer.status === 'expired') return { type: 'expired', reason: answer.reason }
    } catch (error) {
      if (signal.aborted) break
      if (error instanceof ApiError && error.code === 'RATE_LIMITED') {
        wait = Math.max(wait, (error.retryAfter ?? DEFAULT_RETRY_AFTER_S) * 1000)
      } else if (error instanceof ApiError && error.status >= 400 && error.status < 500) {
        return { type: 'error', error }
      } else {
        failures += 1
        wait = Math.min(DEVICE_POLL_MAX_BACKOFF_MS, Math.max(MIN_BACKOFF_MS, pollIntervalMs) * 2 ** failures)
      }
    }
    await sleep(wait, signal)
  }
  return { type: 'aborted' }
}

interface ChallengePoll {
  pollIntervalMs: number
  expiresAt: number
  onOutcome: (result: Exclude<DevicePollResult, { type: 'aborted' }>) => void
}

/** Polls the challenge while the component shows it. */
export function useDeviceChallengePoll(challenge: string, options: ChallengePoll): void {
  const latest = useRef(options)
  useEffect(() => {
    latest.current = options
  })
  useEffect(() => {
    const leaving = new AbortController()
    const { signal } = leaving
    void pollDeviceChallenge({
      signal,
      pollIntervalMs: latest.current.pollIntervalMs,
      expiresAt: () => latest.current.expiresAt,
      poll: () => pollDevice(challenge, signal),
    }).then((result) => {
      if (signal.aborted || result.type === 'aborted') return
      // The person is in their mailbox, perhaps in another window.
      if (result.type === 'session') desktopBridge?.notifications?.flash()
      latest.current.onOutcome(result)
    })
    return () => leaving.abort()
  }, [challenge])
}
