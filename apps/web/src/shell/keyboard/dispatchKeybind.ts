import type { Keybind } from '@kelva/contract/userSettings'
import type { NavigateFunction } from 'react-router'
import {
  GLOBAL_KEYBIND_ACTIONS,
  isEditableEventTarget,
  isKeybindAction,
  type KeybindAction,
  keybindCapture,
  keybindMatchesEvent,
} from '../../core/frame/keybinds'
import { openPalette, usePaletteStore, useShortcutsDialogStore } from '../../core/frame/shellStores'
import { hasPage } from '../../core/routes/pages'
import { useVoiceSelfStore } from '../../core/voice/self'

export function togglePalette(): void {
  usePaletteStore.setState(({ open }) => ({ open: !open, query: '' }))
}

export function toggleShortcutsHelp(): void {
  const { open, setOpen } = useShortcutsDialogStore.getState()
  setOpen(!open)
}

type PageAction = Exclude<KeybindAction, 'pushToTalk' | 'toggleOverlay'>

const ACTIONS: Record<PageAction, (navigate: NavigateFunction) => void> = {
  toggleMute: () => useVoiceSelfStore.getState().toggleMic(),
  toggleDeafen: () => useVoiceSelfStore.getState().toggleDeafen(),
  palette: togglePalette,
  search: () => openPalette(),
  inbox: (navigate) => void (hasPage('/inbox') && navigate('/inbox')),
  settings: (navigate) => void (hasPage('/settings/account') && navigate('/settings/account')),
  shortcuts: toggleShortcutsHelp,
}

const isPageAction = (action: string): action is PageAction =>
  isKeybindAction(action) && !GLOBAL_KEYBIND_ACTIONS.includes(action)

/** Runs the user's own binding for a key press. Returns whether there was one, which ends the handling of the press. */
export function dispatchKeybind(
  event: KeyboardEvent,
  keybinds: readonly Keybind[] | null | undefined,
  navigate: NavigateFunction,
): boolean {
  if (!keybinds?.length || keybindCapture.active) return false
  const action = keybinds.find((bind) => isPageAction(bind.action) && keybindMatchesEvent(event, bind.keys))?.action
  if (action === undefined || !isPageAction(action)) return false
  const wouldType = !event.ctrlKey && !event.metaKey && !event.altKey && !/^F\d{1,2}$/.test(event.code)
  if (wouldType && isEditableEventTarget(event)) return false
  event.preventDefault()
  // A key that is held down acts once, and its repeats must not reach the shortcut that the binding replaces.
  if (!event.repeat) ACTIONS[action](navigate)
  return true
}
