import { phoneBridge } from './config'

/** A part of the error message when the phone plugin refuses the microphone. */
export const MICROPHONE_DENIED_MARKER = 'microphone-denied'

const PLUGIN = 'KelvaNative'

type NativeRecord = Record<string, unknown>

/** The phone runtime's own bridge, which the shell puts on the page beside `kelvaNative`. */
interface PhoneRuntime {
  nativePromise(plugin: string, method: string, argument: NativeRecord): Promise<unknown>
  addListener(plugin: string, event: string, listener: (data: never) => void): { remove(): unknown }
}

const runtime = () => (phoneBridge && (globalThis as { Capacitor?: PhoneRuntime }).Capacitor) || null

export type NativeSecret = 'refreshToken' | 'deviceToken'

export interface NativePushRegistration {
  status: string
  token?: string | null
  sandbox?: boolean
}

export interface NativeVoiceOptions {
  url: string
  token: string
  e2eeKey: string | null
  publish: boolean
  microphone: boolean
  deafened: boolean
}

export interface NativeVoiceState {
  state: 'connecting' | 'connected' | 'reconnecting' | 'disconnected'
  reason?: string | null
}

/** Calls a method of the phone plugin; rejects outside the phone shell. */
export async function callNative<Answer = unknown>(method: string, argument: object = {}): Promise<Answer> {
  const bridge = runtime()
  if (!bridge) throw new Error('not in a KELVA phone app')
  return (await bridge.nativePromise(PLUGIN, method, argument as NativeRecord)) as Answer
}

/** Subscribes to an event of the phone plugin; outside the phone shell nothing ever fires. */
export function onNativeEvent<Data = unknown>(event: string, listener: (data: Data) => void): () => void {
  const handle = runtime()?.addListener(PLUGIN, event, listener as (data: never) => void)
  return () => void handle?.remove()
}

/** The answer's field, or the neutral value when the call fails or the field is missing. */
async function askNative<Value>(method: string, field: string, neutral: Value, argument?: object): Promise<Value> {
  try {
    const answer = await callNative<Record<string, Value | undefined> | undefined>(method, argument)
    return answer?.[field] ?? neutral
  } catch {
    return neutral
  }
}

/** For calls whose failure changes nothing for the user. */
async function tellNative(method: string, argument?: object): Promise<void> {
  await callNative(method, argument).catch(() => {})
}

export const getNativeSecret = (key: NativeSecret) => askNative<string | null>('getSecret', 'value', null, { key })
export const setNativeSecret = (key: NativeSecret, value: string | null) => tellNative('setSecret', { key, value })
export const nativePushStatus = () => askNative('pushStatus', 'status', 'prompt')
export const registerNativePush = () => callNative<NativePushRegistration>('pushRegister')
export const nativeMicPermission = () => askNative('micPermission', 'status', 'unknown')
export const requestNativeMicPermission = () => askNative('requestMicPermission', 'status', 'unknown')
export const openNativeAppSettings = () => tellNative('openAppSettings')

/** The phone's own voice connection. Calls that may be refused reject, so that the voice controller can react. */
export const nativeVoice = {
  connect: (options: NativeVoiceOptions) => callNative('voiceConnect', options),
  disconnect: () => tellNative('voiceDisconnect'),
  setMicrophone: (enabled: boolean) => callNative('voiceSetMicrophone', { enabled }),
  setDeafened: (deafened: boolean) => callNative('voiceSetDeafened', { deafened }),
  setVolumes: (volumes: { voice: Record<string, number>; stream: Record<string, number> }) =>
    callNative('voiceSetVolumes', volumes),
  onState: (listener: (state: NativeVoiceState) => void) => onNativeEvent('voiceState', listener),
}
