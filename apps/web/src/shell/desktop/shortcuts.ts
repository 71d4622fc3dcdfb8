/** Shortcuts that work while another application has the keyboard. The host holds them, the page carries them out. */

import type { UserSettings } from '@kelva/contract/userSettings'
import type { ShortcutBindings, ShortcutEvent } from '@kelva/shared/desktopBridge'
import { loadFeatureService } from '../../core/frame/featureServices'
import { isEditableElement, isTypingKeyBinding, type KeybindAction, pushToTalkKeys } from '../../core/frame/keybinds'
import { desktopBridge } from '../../core/host/config'
import { useGatewayStore } from '../../core/realtime/store'
import { effectiveVoiceMode } from '../../core/voice/prefs'
import { useVoiceSelfStore } from '../../core/voice/self'
import { useVoiceSessionStore } from '../../core/voice/session'
import { useDesktopShortcuts } from './hostState'

/** Shows and hides the voice panel until the user binds other keys. */
const OVERLAY_TOGGLE_DEFAULT = ['Ctrl', 'Shift', 'O']

/** Whether the host listens to the talking key: by the user's choice, or because their present room asks for it. */
export const talksByKey = ({ voice }: UserSettings): boolean =>
  effectiveVoiceMode(voice, useVoiceSessionStore.getState().grants?.voiceActivity ?? true) === 'push-to-talk'

/** The global shortcuts that follow from the user's settings. */
export function shortcutBindings(
  settings: UserSettings | null,
  hasOverlay = desktopBridge?.overlay !== undefined,
): ShortcutBindings {
  const keysOf = (action: KeybindAction) =>
    settings?.keybinds?.find((keybind) => keybind.action === action && keybind.keys.length > 0)?.keys ?? null
  return {
    pushToTalk: settings && talksByKey(settings) ? keysOf('pushToTalk') : null,
    toggleMute: keysOf('toggleMute'),
    toggleDeafen: keysOf('toggleDeafen'),
    toggleOverlay: hasOverlay ? (keysOf('toggleOverlay') ?? OVERLAY_TOGGLE_DEFAULT) : null,
  }
}

let registered = ''

/** Hands the host the shortcuts of these settings; unless forced, only when they are others than before. */
export async function registerShortcuts(settings: UserSettings | null, isForced = false): Promise<void> {
  const bindings = shortcutBindings(settings)
  const text = JSON.stringify(bindings)
  if (!desktopBridge || (text === registered && !isForced)) return
  registered = text
  try {
    const report = await desktopBridge.shortcuts.register(bindings)
    // A newer registration may have overtaken this one.
    if (text === registered) useDesktopShortcuts.setState({ report })
  } catch {
    // The report of the last registration stays.
  }
}

/** Whether the host reports a key that is being typed into a text field of this page. */
function isTyping(): boolean {
  const keys = pushToTalkKeys(useGatewayStore.getState().settings)
  return document.hasFocus() && isEditableElement(document.activeElement) && keys !== null && isTypingKeyBinding(keys)
}

let isTalking = false

function holdPushToTalk(active: boolean): void {
  if (active && (isTyping() || useVoiceSessionStore.getState().status === 'idle')) return
  // A release always follows the press it belongs to, wherever the keyboard is by then.
  if (!active && !isTalking) return
  isTalking = active
  void loadFeatureService('voice').then(
    (voice) => voice.holdPushToTalk(active),
    () => {},
  )
}

export function runShortcut(event: ShortcutEvent): void {
  const { toggleMic, toggleDeafen } = useVoiceSelfStore.getState()
  if (event.type === 'toggleMute') toggleMic()
  else if (event.type === 'toggleDeafen') toggleDeafen()
  else holdPushToTalk(event.active)
}
