/**
 * The way of every screen to voice. The engine with its media client loads at the first join; until then there is nothing
 * to mute, to share or to leave, and the operations that need it do nothing.
 */
import { onAccountChange } from '../../core/account/accountReset'
import { useSessionStore } from '../../core/account/session'
import { API_BASE_URL, isIosApp } from '../../core/host/config'
import { nativeMicPermission, requestNativeMicPermission } from '../../core/host/nativeBridge'
import { soundCues } from '../../core/notifications/sounds'
import { useGatewayStore } from '../../core/realtime/store'
import type { Snowflake } from '../../core/records'
import { ApiError, api, path } from '../../core/server/api'
import { microphonePermission } from '../../core/voice/devices'
import { emitVoiceNotice } from '../../core/voice/notices'
import {
  type ScreenShareOptions,
  type ShareFps,
  type ShareResolution,
  screenSharePicker,
} from '../../core/voice/screenShare'
import { useVoiceSelfStore } from '../../core/voice/self'
import { isRecordingAcknowledged, patchVoiceSession, useVoiceSessionStore } from '../../core/voice/session'
import type { VoiceController } from './engine/parts'

const PREJOIN_KEY = 'kelva.voice.prejoin'
/** A share that was picked in the host begins by itself within this time, or not at all. */
const SHARE_START_WAIT_MS = 15_000

// ── The engine ──────────────────────────────────────────────────────────────────────────────────────────────────────

let controller: VoiceController | null = null
let loading: Promise<VoiceController> | null = null

export function loadVoiceController(): Promise<VoiceController> {
  loading ??= import('./engine/controller').then(
    ({ getVoiceController }) => {
      controller = getVoiceController()
      return controller
    },
    (error) => {
      // The next join tries again.
      loading = null
      throw error
    },
  )
  return loading
}

export const voiceControllerIfLoaded = (): VoiceController | null => controller

// ── The microphone question ─────────────────────────────────────────────────────────────────────────────────────────

const PREJOIN_CHOICES = ['granted', 'listen', 'denied'] as const
export type PrejoinChoice = (typeof PREJOIN_CHOICES)[number]

export function prejoinChoice(): PrejoinChoice | null {
  try {
    const stored = localStorage.getItem(PREJOIN_KEY)
    return PREJOIN_CHOICES.find((choice) => choice === stored) ?? null
  } catch {
    return null
  }
}

export function rememberPrejoin(choice: PrejoinChoice): void {
  try {
    localStorage.setItem(PREJOIN_KEY, choice)
  } catch {
    // Without storage the question comes again at the next join.
  }
}

/** Has the browser ask for the microphone, without keeping it open. Rejects with the browser's reason. */
export async function openMicrophoneOnce(): Promise<void> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  for (const track of stream.getTracks()) track.stop()
}

export async function requestMicrophone(): Promise<'granted' | 'denied'> {
  const answer = await openMicrophoneOnce().then(
    () => 'granted' as const,
    () => 'denied' as const,
  )
  rememberPrejoin(answer)
  return answer
}

async function needsPrejoin(): Promise<boolean> {
  if (prejoinChoice()) return false
  if ((await microphonePermission()) !== 'granted') return true
  rememberPrejoin('granted')
  return false
}

/** The phone's own question takes the place of ours; without the microphone the user still comes in, muted. */
async function checkIosMicrophone(): Promise<void> {
  let status: string = await nativeMicPermission()
  if (status === 'prompt') status = await requestNativeMicPermission()
  else if (status === 'unknown' && !prejoinChoice()) status = await requestMicrophone()
  const { micOff, setMicOff } = useVoiceSelfStore.getState()
  if (status !== 'denied' || micOff) return
  setMicOff(true)
  emitVoiceNotice({ kind: 'mic-denied' })
}

// ── Joining and leaving ─────────────────────────────────────────────────────────────────────────────────────────────

/** Joins a channel or call, or stops at a question that the voice host asks; its answer calls this again. */
export async function joinVoice(channelId: Snowflake, { force = false }: { force?: boolean } = {}): Promise<void> {
  const session = useVoiceSessionStore.getState()
  if (session.channelId === channelId && session.status !== 'idle' && session.status !== 'failed') return

  const recording = useGatewayStore.getState().recordings[channelId]
  if (recording && !isRecordingAcknowledged(recording.id)) {
    patchVoiceSession({ recordingNotice: { channelId, recording } })
    return
  }
  if (!force && session.sharing && session.channelId !== channelId) {
    patchVoiceSession({ pendingMove: { channelId } })
    return
  }
  if (isIosApp) await checkIosMicrophone()
  else if (!force && (await needsPrejoin())) {
    patchVoiceSession({ prejoin: { channelId } })
    return
  }
  patchVoiceSession({ prejoin: null, pendingMove: null, recordingNotice: null, unreachable: null })

  let engine: VoiceController
  try {
    engine = await loadVoiceController()
  } catch (error) {
    emitVoiceNotice({ kind: 'join-error', channelId, error })
    return
  }
  await engine.join(channelId)
}

export async function leaveVoice(): Promise<void> {
  await controller?.leave()
}

export async function retryVoice(): Promise<void> {
  const { unreachable, status } = useVoiceSessionStore.getState()
  if (!unreachable || status === 'failed') {
    await controller?.retry()
    return
  }
  await fetchVoiceAvailability()
  await joinVoice(unreachable, { force: true })
}

/** Rings a conversation, or joins the call that runs there already. */
export async function startCall(channelId: Snowflake, { video = false }: { video?: boolean } = {}): Promise<void> {
  try {
    await api.post(path`/channels/${channelId}/call`, video ? { video } : undefined)
  } catch (error) {
    reportCallError(channelId, error)
    return
  }
  await joinVoice(channelId)
  const session = useVoiceSessionStore.getState()
  if (video && session.channelId === channelId && session.status === 'connected') await controller?.setCamera(true)
}

function reportCallError(channelId: Snowflake, error: unknown): void {
  if (error instanceof ApiError && error.status === 503) {
    patchVoiceSession({ unreachable: channelId, available: false })
    emitVoiceNotice({ kind: 'unreachable', channelId })
    return
  }
  const message = error instanceof ApiError ? error.message : undefined
  emitVoiceNotice({ kind: 'join-error', channelId, error, message })
}

/** Asks whether voice can be reached at all; null when the question itself fails. */
export async function fetchVoiceAvailability(): Promise<boolean | null> {
  try {
    const response = await fetch(`${API_BASE_URL}/api/v1/config/public`, { credentials: 'include' })
    if (!response.ok) return null
    const config = (await response.json()) as { voice?: { available?: unknown } }
    const available = Boolean(config.voice?.available)
    patchVoiceSession({ available })
    return available
  } catch {
    return null
  }
}

// ── Camera, push-to-talk, screen ────────────────────────────────────────────────────────────────────────────────────

export function toggleCamera(): void {
  void controller?.setCamera(!useVoiceSessionStore.getState().cameraOn)
}

export function holdPushToTalk(pressed: boolean): void {
  controller?.setExternalPushToTalk(pressed)
}

/** Starts or stops the own screen share. Whoever has registered a picker is asked first what to share. */
export function toggleScreenShare(options?: ScreenShareOptions): void {
  const { sharing, status, grants } = useVoiceSessionStore.getState()
  const picker = screenSharePicker()
  if (!sharing && picker && !options?.picked && controller && status === 'connected' && grants?.canStream) {
    picker(options ?? {})
    return
  }
  void controller?.setScreenShare(!sharing, options)
}

export async function setShareQuality(resolution: ShareResolution, fps: ShareFps): Promise<boolean> {
  return (await controller?.setShareQuality(resolution, fps)) ?? false
}

export function applyShareQualityWhenLive(resolution: ShareResolution, fps: ShareFps): void {
  const apply = () => void setShareQuality(resolution, fps)
  if (useVoiceSessionStore.getState().sharing) {
    apply()
    return
  }
  const stop = useVoiceSessionStore.subscribe(({ sharing }) => {
    if (!sharing) return
    clearTimeout(timer)
    stop()
    apply()
  })
  const timer = setTimeout(stop, SHARE_START_WAIT_MS)
}

export function watchStream(userId: Snowflake | null): void {
  controller?.watch(userId)
}

// ── The page's own events ───────────────────────────────────────────────────────────────────────────────────────────

let installs = 0
let uninstall = () => {}

/** Sets up what voice does by itself: the sounds of muting, leaving at sign-out and when the page closes. */
export function installVoiceRuntime(): () => void {
  installs += 1
  if (installs === 1) uninstall = install()
  let isInstalled = true
  return () => {
    if (!isInstalled) return
    isInstalled = false
    installs -= 1
    if (installs === 0) uninstall()
  }
}

function install(): () => void {
  const stopCues = useVoiceSelfStore.subscribe((self, previous) => {
    if (self.deafened !== previous.deafened) soundCues.play(self.deafened ? 'deafen' : 'undeafen')
    else if (self.micOff !== previous.micOff) soundCues.play(self.micOff ? 'mute' : 'unmute')
  })
  const stopSession = useSessionStore.subscribe((session, previous) => {
    if (previous.status === 'authenticated' && session.status !== 'authenticated') void leaveVoice()
  })
  // Somebody else may sign in on the same page without a moment in which nobody is.
  const stopAccount = onAccountChange(() => void leaveVoice())
  const leave = () => controller?.leaveOnUnload(API_BASE_URL)
  addEventListener('pagehide', leave)
  void fetchVoiceAvailability()
  return () => {
    stopCues()
    stopSession()
    stopAccount()
    removeEventListener('pagehide', leave)
  }
}
