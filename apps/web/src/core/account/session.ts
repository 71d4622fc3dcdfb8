import type { User } from '@kelva/contract/records'
import { create } from 'zustand'
import { desktopBridge, isNativeShell, isPhoneApp } from '../host/config'
import { getNativeSecret, setNativeSecret } from '../host/nativeBridge'
import { refreshFailureReason, refreshSession, type SessionPayload, setApiHooks } from '../server/api'
import { isSignOutOwed, onSignOutElsewhere, sendOwedSignOut, setSignOutOwed } from './owedSignOut'

export type { SessionPayload } from '../server/api'

const RENEWAL_MS = 14 * 60_000
const FIRST_RETRY_MS = 1000
const LONGEST_RETRY_MS = 30_000
/** Readable cookie whose mere presence says that the browser may hold a session. */
const HINT_COOKIE = 'kelva_hint'

export interface SessionState {
  status: 'loading' | 'authenticated' | 'anonymous'
  accessToken: string | null
  me: User | null
  /** The page has started without reaching the server, which alone can say whether the session holds. */
  isWaiting: boolean
  /** The last session ended by the user's own choice. */
  hasLeft: boolean
  /** Path and query of the page on which an expired session ended. */
  expiredFrom: string | null
  setSession(payload: SessionPayload): void
  /** Updates the signed-in user's record; that of anybody else is ignored. */
  setMe(user: User): void
  /** Ends the session; `expired` when it ran out instead of being ended by the user. */
  clear(expired: boolean): void
  bootstrap(): Promise<void>
}

const SIGNED_OUT = { status: 'anonymous', accessToken: null, me: null, isWaiting: false, hasLeft: false } as const

/** Increased by every sign-in and sign-out, so that answers to earlier requests are recognised. */
let sessionCount = 0
let sessionEnds = new AbortController()

function endSession(): void {
  sessionCount += 1
  sessionEnds.abort()
  sessionEnds = new AbortController()
}

/**
 * Outlives `expiredFrom`, which signing in clears before the guard asks where to go.
 * Dropped once a page behind the guard is shown again.
 */
let expiredPage: string | null = null

/** The page on which a session expired, until the user is back on a page that needs sign-in. */
export const expiredSessionPath = () => useSessionStore.getState().expiredFrom ?? expiredPage

export function forgetExpiredSessionPath(): void {
  expiredPage = null
}

export const useSessionStore = create<SessionState>()((set, get) => ({
  status: 'loading',
  accessToken: null,
  me: null,
  isWaiting: false,
  hasLeft: false,
  expiredFrom: null,

  setSession(payload) {
    if (payload.refreshToken !== undefined) void writeRefreshToken(payload.refreshToken)
    if (payload.deviceToken) void writeDeviceToken(payload.deviceToken)
    const { me } = get()
    if (me && me.id !== payload.user.id) {
      // Another account, for instance after a sign-in in another tab: what belongs to the first has to be removed.
      endSession()
      set(SIGNED_OUT)
    }
    const { accessToken, user } = payload
    set({ status: 'authenticated', accessToken, me: user, isWaiting: false, expiredFrom: null })
  },

  // The answer to a change may come when somebody else is signed in, or nobody.
  setMe: (user) => set(({ me }) => (me?.id === user.id ? { me: user } : {})),

  clear(expired) {
    endSession()
    // Only the stored token can still tell the server of a sign-out that it has missed.
    if (!isSignOutOwed()) void writeRefreshToken(null)
    // Late failures of an ended session arrive on the sign-in page, which is no place to return to.
    if (!expired) expiredPage = null
    else if (get().status !== 'anonymous') expiredPage = location.pathname + location.search
    set({ ...SIGNED_OUT, hasLeft: !expired, expiredFrom: expiredPage })
  },

  async bootstrap() {
    if (get().status === 'authenticated') return
    // Decided before the first await: the entry preloads code by the state it finds when this call returns.
    if (isSignOutOwed()) {
      set(SIGNED_OUT)
      return settleOwedSignOut()
    }
    if (!isNativeShell && !hasSessionHint()) return set(SIGNED_OUT)
    const isDecided = () => get().status !== 'loading'
    for (let pause = FIRST_RETRY_MS; !isDecided(); pause = Math.min(2 * pause, LONGEST_RETRY_MS)) {
      await refreshSession()
      // Only a refusal ends a session: a computer often starts before its network.
      const isOver = refreshFailureReason !== 'network' || !(await mayHoldSession())
      if (isDecided()) return
      if (isOver) return set(SIGNED_OUT)
      set({ isWaiting: true })
      await nextTry(pause)
    }
  },
}))

let tryNow = () => {}

/** Ends the pause before the next question for the session. */
export const retrySession = () => tryNow()

const nextTry = (pause: number) =>
  new Promise<void>((resolve) => {
    tryNow = resolve
    setTimeout(resolve, pause)
  })

/** Sign-in screens call it with the server's answer; the guards then move the user on. */
export function applySession(payload: SessionPayload): void {
  endSession()
  setSignOutOwed(false)
  useSessionStore.getState().setSession(payload)
}

async function settleOwedSignOut(): Promise<void> {
  if (await sendOwedSignOut()) await writeRefreshToken(null)
}

const hasSessionHint = () => document.cookie.split('; ').some((cookie) => cookie.split('=')[0] === HINT_COOKIE)

const mayHoldSession = async () => hasSessionHint() || (await readRefreshToken()) !== null

// ── Tokens in the host's secure storage; in a browser nothing is kept, and no failure here may end a session ───────────

async function readRefreshToken(): Promise<string | null> {
  if (isPhoneApp) return getNativeSecret('refreshToken')
  return (await desktopBridge?.auth.getRefreshToken().catch(() => null)) ?? null
}

async function writeRefreshToken(token: string | null): Promise<void> {
  if (isPhoneApp) await setNativeSecret('refreshToken', token)
  else await desktopBridge?.auth.setRefreshToken(token).catch(() => {})
}

async function writeDeviceToken(token: string): Promise<void> {
  if (isPhoneApp) await setNativeSecret('deviceToken', token)
  else await desktopBridge?.auth.setDeviceToken?.(token).catch(() => {})
}

/** Proves at sign-in that this device was approved before; nothing in a browser. */
export async function getStoredDeviceToken(): Promise<string | undefined> {
  const token = isPhoneApp
    ? await getNativeSecret('deviceToken')
    : await desktopBridge?.auth.getDeviceToken?.().catch(() => null)
  return token ?? undefined
}

// ── Connected once per page ───────────────────────────────────────────────────────────────────────────────────────────

setApiHooks({
  getToken: () => useSessionStore.getState().accessToken,
  sessionCount: () => sessionCount,
  sessionEnds: () => sessionEnds.signal,
  getUserId: () => useSessionStore.getState().me?.id ?? null,
  onRefreshed: (payload) => useSessionStore.getState().setSession(payload),
  onExpired: () => useSessionStore.getState().clear(true),
  ...(isNativeShell && { getStoredRefreshToken: readRefreshToken, storeRefreshToken: writeRefreshToken }),
})

addEventListener('online', () => void settleOwedSignOut())
addEventListener('online', retrySession)
onSignOutElsewhere(() => useSessionStore.getState().clear(false))

let renewal: ReturnType<typeof setTimeout> | undefined

useSessionStore.subscribe((state, previous) => {
  if (state.accessToken === previous.accessToken) return
  clearTimeout(renewal)
  if (state.accessToken) renewal = setTimeout(() => void refreshSession(), RENEWAL_MS)
})
