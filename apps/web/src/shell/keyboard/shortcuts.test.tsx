import type { Keybind } from '@kelva/contract/userSettings'
import { act, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { keybindCapture } from '../../core/frame/keybinds'
import { useGroupDmPickerStore, usePaletteStore, useShortcutsDialogStore } from '../../core/frame/shellStores'
import { channelOf, communityOf, readyOf, settingsOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { api } from '../../core/server/api'
import { useVoiceSelfStore } from '../../core/voice/self'
import { openApp } from '../testApp'
import { useGlobalShortcuts } from './useGlobalShortcuts'

function Page() {
  useGlobalShortcuts()
  return <input aria-label="field" />
}

const bind = (action: string, ...keys: string[]): Keybind => ({ action, keys, global: false })

function signIn(keybinds: Keybind[] = []) {
  const channels = ['11', '12', '13'].map((id, position) => channelOf('1', id, { position, lastMessageId: '50' }))
  const communities = [communityOf('1', { channels }), communityOf('2'), communityOf('3')]
  const readStates = [{ channelId: '11', lastReadMessageId: '50', mentionCount: 0 }]
  useGatewayStore.getState().apply('READY', readyOf({ communities, readStates, settings: settingsOf({ keybinds }) }))
}

/** Presses a key and says whether the browser's own action was prevented. */
async function press(code: string, key: string, init: KeyboardEventInit = {}, target: Element = document.body) {
  const event = new KeyboardEvent('keydown', { code, key, bubbles: true, cancelable: true, ...init })
  await act(async () => void target.dispatchEvent(event))
  return event.defaultPrevented
}

beforeEach(() => {
  useVoiceSelfStore.setState({ micOff: false, deafened: false })
  usePaletteStore.getState().setOpen(false)
  useShortcutsDialogStore.getState().setOpen(false)
})

test('arrows lead from channel to channel and community to community, around the ends', async () => {
  signIn()
  const { address, go } = await openApp(<Page />, '/c/1')
  const steps: [init: KeyboardEventInit, key: 'ArrowUp' | 'ArrowDown', expected: string][] = [
    [{ altKey: true }, 'ArrowUp', '/c/1/13'],
    [{ altKey: true }, 'ArrowDown', '/c/1/11'],
    [{ altKey: true, shiftKey: true }, 'ArrowDown', '/c/1/12'],
    [{ altKey: true, shiftKey: true }, 'ArrowUp', '/c/1/13'],
    [{ altKey: true, ctrlKey: true }, 'ArrowUp', '/c/3'],
    [{ altKey: true, ctrlKey: true }, 'ArrowDown', '/c/1'],
  ]
  for (const [init, key, expected] of steps) {
    await press(key, key, init)
    expect(address()).toBe(expected)
  }
  await go('/home')
  await press('ArrowDown', 'ArrowDown', { altKey: true })
  expect(address()).toBe('/home')
})

test('the help opens with "/" on every keyboard, also while typing; a key held down acts once', async () => {
  signIn()
  await openApp(<Page />)
  expect(await press('Digit7', '/', { ctrlKey: true, shiftKey: true }, screen.getByLabelText('field'))).toBe(true)
  expect(useShortcutsDialogStore.getState().open).toBe(true)
  await press('KeyM', 'M', { ctrlKey: true, shiftKey: true })
  await press('KeyM', 'M', { ctrlKey: true, shiftKey: true, repeat: true })
  expect(useVoiceSelfStore.getState().micOff).toBe(true)
  await press('KeyN', 'N', { ctrlKey: true, shiftKey: true })
  expect(useGroupDmPickerStore.getState().mode).toEqual({ kind: 'new' })
  // AltGr types characters.
  expect(await press('KeyM', 'm', { ctrlKey: true, altKey: true })).toBe(false)
})

test('the user’s own binding replaces every shortcut with its keys', async () => {
  signIn([bind('toggleDeafen', 'Ctrl', 'Shift', 'M'), bind('shortcuts', 'Ctrl', 'K'), bind('toggleMute', 'Shift', 'A')])
  await openApp(<Page />)
  const field = document.querySelector('input')!
  await press('KeyM', 'M', { ctrlKey: true, shiftKey: true })
  await press('KeyM', 'M', { ctrlKey: true, shiftKey: true, repeat: true })
  expect(useVoiceSelfStore.getState().deafened).toBe(true)
  await press('KeyK', 'k', { ctrlKey: true })
  expect([usePaletteStore.getState().open, useShortcutsDialogStore.getState().open]).toEqual([false, true])

  useVoiceSelfStore.setState({ micOff: false, deafened: false })
  expect(await press('KeyA', 'A', { shiftKey: true }, field)).toBe(false)
  keybindCapture.active = true
  await press('KeyA', 'A', { shiftKey: true })
  keybindCapture.active = false
  expect(useVoiceSelfStore.getState().micOff).toBe(false)
  await press('KeyA', 'A', { shiftKey: true })
  expect(useVoiceSelfStore.getState().micOff).toBe(true)
})

test('the keys of a binding that is being recorded open nothing', async () => {
  signIn()
  await openApp(<Page />)
  keybindCapture.active = true
  await press('KeyK', 'k', { ctrlKey: true })
  expect(usePaletteStore.getState().open).toBe(false)
  keybindCapture.active = false
  await press('KeyK', 'k', { ctrlKey: true })
  expect(usePaletteStore.getState().open).toBe(true)
})

test('Escape marks read, but not while it has something to close or somebody types', async () => {
  signIn()
  const post = vi.spyOn(api, 'post').mockResolvedValue(undefined)
  await openApp(<Page />, '/c/1/12')
  const heard: unknown[] = []
  const listen = (event: Event) => heard.push([event.type, (event as CustomEvent).detail])
  window.addEventListener('kelva:mark-channel-read', listen)
  window.addEventListener('kelva:mark-community-read', listen)
  const pressEscape = async (init?: KeyboardEventInit, target?: Element) => {
    await press('Escape', 'Escape', init, target)
    await act(() => new Promise((resolve) => setTimeout(resolve)))
  }

  await pressEscape({}, document.querySelector('input')!)
  const layer = document.body.appendChild(document.createElement('div'))
  layer.setAttribute('role', 'menu')
  await pressEscape()
  layer.remove()
  const closePanel = (event: Event) => event.preventDefault()
  window.addEventListener('keydown', closePanel)
  await pressEscape()
  window.removeEventListener('keydown', closePanel)
  expect(heard).toEqual([])

  await pressEscape()
  expect(post).not.toHaveBeenCalled()
  await pressEscape({ shiftKey: true })
  const detail = { communityId: '1', channelId: '12' }
  expect(heard).toEqual([
    ['kelva:mark-channel-read', detail],
    ['kelva:mark-community-read', detail],
  ])
  expect(post.mock.calls.map(([path]) => path)).toEqual([
    '/channels/12/messages/50/ack',
    '/channels/13/messages/50/ack',
  ])
})
