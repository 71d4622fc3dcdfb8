/** Feeds the host's voice panel, the small window that shows the room while the main window is away. */

import type { VoiceState } from '@kelva/contract/records'
import { OVERLAY_LABELS, type OverlayPerson, type OverlayState } from '@kelva/shared/desktopBridge'
import { hueRotationFor, initialsOf } from '@kelva/ui'
import { useSessionStore } from '../../core/account/session'
import { loadFeatureService } from '../../core/frame/featureServices'
import { API_BASE_URL, desktopBridge } from '../../core/host/config'
import { useGatewayStore } from '../../core/realtime/store'
import { i18n } from '../../core/texts/i18n'
import { callTargetName } from '../../core/voice/callTarget'
import { isVoiceDeafened, isVoiceMuted, orderVoiceStates, voicePeople, withOwnSound } from '../../core/voice/people'
import { useVoiceSelfStore } from '../../core/voice/self'
import { useVoiceSessionStore } from '../../core/voice/session'

/** Voice events come in bursts; the panel gets one message for all of them. */
const SEND_DELAY_MS = 80
const UNKNOWN_NAME = '?'

/**
 * Looks the text up at the moment of the call, so each message to the panel carries the language
 * that is set by then.
 */
const text = (key: string) => i18n.t(`desktop:overlay.${key}`)

/**
 * The result is a full http or https address or null. A path such as `/files/2.png` is resolved
 * against the API's origin; `data:` and `blob:` sources, and those that don't parse, give null,
 * which leaves the panel the initials and the colour.
 */
function absoluteImage(src: string | null | undefined): string | null {
  if (!src) return null
  try {
    const { href, protocol } = new URL(src, `${API_BASE_URL}/`)
    return /^https?:$/.test(protocol) ? href : null
  } catch {
    return null
  }
}

/** The panel's content; null while the user is in no room. */
export function overlayState(): OverlayState | null {
  const { status, channelId, communityId, isCall, speaking, media } = useVoiceSessionStore.getState()
  // A lost connection that is being restored keeps the panel's content; any other status gives
  // null, even if a channel is already set.
  if (!channelId || (status !== 'connected' && status !== 'reconnecting')) return null
  const state = useGatewayStore.getState()
  const self = useVoiceSelfStore.getState()
  const ownId = useSessionStore.getState().me?.id
  const voiceStates = orderVoiceStates(state.voice[channelId])
  const people = voicePeople(
    state,
    communityId,
    voiceStates.map(({ userId }) => userId),
  )

  const personOf = (voice: VoiceState): OverlayPerson => {
    const id = voice.userId
    const name = people[id]?.name || UNKNOWN_NAME
    const isSelf = id === ownId
    // Only the user's own entry takes the switches of this computer, so it can differ from what
    // the server last reported. With `selfMute: true` from the server but the microphone on here,
    // the panel shows it as on.
    const heard = withOwnSound(voice, isSelf ? self : null)
    return {
      id,
      name,
      avatar: absoluteImage(people[id]?.avatar?.src),
      initials: initialsOf(name),
      color: hueRotationFor(id),
      speaking: speaking[id] === true,
      muted: isVoiceMuted(heard),
      deafened: isVoiceDeafened(heard),
      self: isSelf,
      streaming: voice.selfStream || media[id]?.screen === true,
      camera: voice.selfVideo || media[id]?.camera === true,
    }
  }

  // `||` also replaces an empty name with the text for a call. Calls and rooms without a community
  // have no place.
  return {
    channel: callTargetName(state, channelId) || text('call'),
    place: isCall || !communityId ? null : (state.communities[communityId]?.name ?? null),
    people: voiceStates.map(personOf),
    muted: self.micOff,
    deafened: self.deafened,
    labels: Object.fromEntries(OVERLAY_LABELS.map((key) => [key, text(key)])),
  }
}

const ROOM_FIELDS = ['voice', 'users', 'members', 'channels', 'privateChannels', 'communities'] as const
const SESSION_FIELDS = ['status', 'channelId', 'speaking', 'media'] as const

/**
 * Compares by identity, not content: a store has to replace a changed object, since one altered in
 * place would go unnoticed.
 */
const differs = <State extends object>(fields: readonly (keyof State)[], state: State, previous: State) =>
  fields.some((field) => state[field] !== previous[field])

/** Keeps the voice panel up to date as long as the page exists. */
export function startOverlayFeed(): void {
  const overlay = desktopBridge?.overlay
  if (!overlay) return
  // Holds the JSON of the last message. No state serialises to an empty string, not even null, so
  // the first `send` always reaches the host.
  let sent = ''
  let timer: ReturnType<typeof setTimeout> | null = null

  const send = () => {
    // Cleared before anything else, so that a later change can start a new timer even if this run
    // sends nothing.
    timer = null
    const state = overlayState()
    const message = JSON.stringify(state)
    // The subscriptions are coarse: a change to a user outside the room also ends up here, and
    // stops because the content is the same.
    if (message === sent) return
    sent = message
    overlay.setState(state)
  }
  const schedule = () => {
    // A running timer is not restarted, so a steady stream of events cannot hold the panel back.
    // Changes at 0, 30 and 70 ms give one message at 80 ms, built from the state at that time.
    if (timer === null) timer = setTimeout(send, SEND_DELAY_MS)
  }

  useVoiceSessionStore.subscribe((state, previous) => differs(SESSION_FIELDS, state, previous) && schedule())
  useGatewayStore.subscribe((state, previous) => differs(ROOM_FIELDS, state, previous) && schedule())
  useVoiceSelfStore.subscribe(schedule)
  i18n.on('languageChanged', schedule)
  // The texts of the panel arrive after this code.
  i18n.on('loaded', schedule)
  schedule()

  // The toggles only change the voice store; its subscription above then brings the new state back
  // to the panel.
  overlay.onAction(({ type }) => {
    if (type === 'toggleMute') useVoiceSelfStore.getState().toggleMic()
    else if (type === 'toggleDeafen') useVoiceSelfStore.getState().toggleDeafen()
    else if (type === 'leave') {
      void loadFeatureService('voice')
        .then((voice) => voice.leaveVoice())
        .catch(() => {})
    }
  })
}
