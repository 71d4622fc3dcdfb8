/** Microphones, speakers and cameras: listing, naming and finding them again, and the permission to use them. */
import { useEffect, useState } from 'react'
import { readStoredJson, writeStoredJson } from '../host/storage'

const DEVICE_LABELS_KEY = 'kelva.voice.deviceLabels'
const SILENCE_DBFS = -100
const DEVICES_LIMIT_MS = 500

type DeviceLists = Record<MediaDeviceKind, MediaDeviceInfo[]>

const EMPTY_DEVICE_LISTS: DeviceLists = { audioinput: [], audiooutput: [], videoinput: [] }

/** The devices the browser offers. Devices without an identifier cannot be chosen and are left out. */
async function listMediaDevices(): Promise<DeviceLists> {
  try {
    const devices = (await navigator.mediaDevices.enumerateDevices()).filter((device) => device.deviceId)
    const ofKind = (kind: MediaDeviceKind) => devices.filter((device) => device.kind === kind)
    return { audioinput: ofKind('audioinput'), audiooutput: ofKind('audiooutput'), videoinput: ofKind('videoinput') }
  } catch {
    // No media devices at all: an insecure page, or a browser without them.
    return EMPTY_DEVICE_LISTS
  }
}

/**
 * The browser's answer about devices, or undefined when it takes long. Firefox answers only a window that has the
 * focus: behind a game, the answer would come after the game.
 */
export function toldSoon<Answer>(answer: Promise<Answer>): Promise<Answer | undefined> {
  return Promise.race([answer, new Promise<undefined>((resolve) => setTimeout(resolve, DEVICES_LIMIT_MS))])
}

const openings = new EventTarget()

/** Call it after the user has allowed a device: only then do browsers name all devices, and no event reports that. */
export function refreshDeviceLists(): void {
  openings.dispatchEvent(new Event('open'))
}

/** The devices on offer, listed again whenever one comes, goes or is first opened. */
export function useDeviceLists(): DeviceLists {
  const [lists, setLists] = useState(EMPTY_DEVICE_LISTS)
  useEffect(() => {
    let newest = 0
    const list = async () => {
      newest += 1
      const request = newest
      const found = await listMediaDevices()
      if (request === newest) setLists(found)
    }
    void list()
    openings.addEventListener('open', list)
    navigator.mediaDevices?.addEventListener('devicechange', list)
    return () => {
      newest = -1
      openings.removeEventListener('open', list)
      navigator.mediaDevices?.removeEventListener('devicechange', list)
    }
  }, [])
  return lists
}

/** Whether the page can choose the speaker. Firefox cannot send mixed sound, as voices are here, to a chosen one. */
export function canSelectOutputDevice(): boolean {
  return [globalThis.HTMLMediaElement, globalThis.AudioContext].every(
    (player) => player && 'setSinkId' in player.prototype,
  )
}

async function permissionState(name: string): Promise<PermissionState | 'unknown'> {
  try {
    return (await navigator.permissions.query({ name: name as PermissionName })).state
  } catch {
    return 'unknown'
  }
}

export function microphonePermission(): Promise<PermissionState | 'unknown'> {
  return permissionState('microphone')
}

/** Why a microphone or camera could not be opened. */
export function mediaErrorKind(error: unknown): 'denied' | 'unavailable' {
  const name = error instanceof Error || error instanceof DOMException ? error.name : ''
  return /^(?:NotAllowed|Security|PermissionDenied)Error$/.test(name) ? 'denied' : 'unavailable'
}

/** The device's name, without the mark that browsers put before the system's default device. */
export function deviceLabel(
  device: Pick<MediaDeviceInfo, 'label'>,
  index: number,
  fallback: (n: number) => string,
): string {
  return device.label.replace(/^(?:Default|Varsayılan) - /, '') || fallback(index + 1)
}

const readDeviceLabels = () => readStoredJson<Partial<Record<MediaDeviceKind, unknown>>>(DEVICE_LABELS_KEY, {})

export function rememberDeviceLabel(kind: MediaDeviceKind, label: string | null): void {
  const { [kind]: _previous, ...labels } = readDeviceLabels()
  writeStoredJson(DEVICE_LABELS_KEY, label ? { ...labels, [kind]: label } : labels)
}

/**
 * The present identifier of a chosen device. Browsers sometimes give devices new identifiers; the label then still
 * identifies it. null means the system's default.
 */
export function resolveDeviceId(
  kind: MediaDeviceKind,
  savedId: string | null | undefined,
  devices: readonly Pick<MediaDeviceInfo, 'deviceId' | 'label'>[],
): string | null {
  if (!savedId) return null
  if (devices.length === 0 || devices.some((device) => device.deviceId === savedId)) return savedId
  const label = readDeviceLabels()[kind]
  return devices.find((device) => label && device.label === label)?.deviceId ?? savedId
}

export async function resolveSavedDevice(
  kind: MediaDeviceKind,
  savedId: string | null | undefined,
): Promise<string | null> {
  if (!savedId) return null
  const devices = await toldSoon(listMediaDevices())
  return resolveDeviceId(kind, savedId, devices?.[kind] ?? [])
}

/** The loudness of the moment. The buffer belongs to the caller, who measures many times a second. */
export function rmsDbfs(analyser: AnalyserNode, samples: Float32Array<ArrayBuffer>): number {
  analyser.getFloatTimeDomainData(samples)
  let sum = 0
  for (const sample of samples) sum += sample * sample
  return Math.max(SILENCE_DBFS, 20 * Math.log10(Math.sqrt(sum / samples.length)))
}
