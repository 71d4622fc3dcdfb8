/*
 * Drives the keybind settings as a user would: rows are added, recorded, changed and removed, and
 * what would be saved is read from the mocked patch calls. Helpers load the settings through READY
 * and send key events to whichever element has the focus, so the tests also depend on the recorder
 * focusing its button.
 */
import type { Keybind } from '@kelva/contract/userSettings'
import { act, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { keybindCapture } from '../../core/frame/keybinds'
import { readyOf, settingsOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { api } from '../../core/server/api'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../testApp'
import { KeybindsSection } from './KeybindsSection'

/**
 * Only pushToTalk is marked global, so an expected binding also states what this flag must be
 * after a change of action.
 */
const bind = (action: string, ...keys: string[]): Keybind => ({ action, keys, global: action === 'pushToTalk' })

async function openSection(...keybinds: Keybind[]) {
  const settings = settingsOf({ keybinds })
  useGatewayStore.getState().apply('READY', readyOf({ settings }))
  // Answers like the server, with the settings and the sent fields laid over them, so each save
  // leads to the next state.
  const patch = vi
    .spyOn(api, 'patch')
    .mockImplementation(async (_, body) => ({ ...settings, ...(body as object) }) as never)
  await ensureNamespaces(['settings'])
  await openApp(<KeybindsSection />)
  // One list of bindings for each save, oldest first; an empty result means that nothing was sent.
  return { saved: () => patch.mock.calls.map(([, body]) => (body as { keybinds: Keybind[] }).keybinds) }
}

/**
 * Returns whether the default was prevented, which tells a key the recorder took from one it let
 * pass.
 */
async function press(code: string, init: KeyboardEventInit = {}) {
  const event = new KeyboardEvent('keydown', { code, key: code, bubbles: true, cancelable: true, ...init })
  await act(async () => void document.activeElement!.dispatchEvent(event))
  return event.defaultPrevented
}

const add = () => userEvent.click(screen.getByRole('button', { name: 'Kısayol ekle' }))
const isRecording = () => screen.queryByRole('button', { name: 'Bir tuşa bas…' }) !== null

test('a letter gains Ctrl, and keys of a built-in shortcut are taken only when the user insists', async () => {
  const { saved } = await openSection()
  await add()
  expect(keybindCapture.active).toBe(true)
  // False means that Tab was left to move the focus, even during a recording.
  expect(await press('Tab')).toBe(false)
  // Shift alone is no combination, so the recording must still be running for the K that follows.
  await press('ShiftLeft', { shiftKey: true })
  await press('KeyK')
  expect(screen.getByRole('alert').textContent).toContain('Komut paleti')
  // With the question about Ctrl+K open, J is ignored: it neither saves nor replaces, as the saved
  // Ctrl+K below shows.
  await press('KeyJ')
  expect(saved()).toEqual([])
  await userEvent.click(screen.getByRole('button', { name: 'Yine de kullan' }))
  expect(saved()).toEqual([[bind('toggleMute', 'Ctrl', 'K')]])
  expect([isRecording(), keybindCapture.active]).toEqual([false, false])
})

// One recording goes through two refusals before a valid key ends it, so a refusal must not stop
// it.
test('keys of text editing and of other bindings are refused, a row’s own are not', async () => {
  const { saved } = await openSection(bind('inbox', 'F6'), bind('search', 'Alt', 'S'))
  await userEvent.click(screen.getByRole('button', { name: 'Kısayolu değiştir: F6' }))
  await press('KeyC', { ctrlKey: true })
  expect(screen.getByRole('alert').textContent).toContain('metin düzenleme')
  await press('KeyS', { altKey: true })
  expect(screen.getByRole('alert').textContent).toContain('başka bir özel kısayolda')
  // The row's own F6 is not among the other bindings it is checked against, so recording it again
  // is accepted and saved unchanged.
  await press('F6')
  expect(saved()).toEqual([[bind('inbox', 'F6'), bind('search', 'Alt', 'S')]])

  await add()
  await press('Escape', { key: 'Escape' })
  // The count of one is the save from before: Escape ended the new recording without adding
  // another.
  expect([isRecording(), saved().length]).toEqual([false, 1])
})

test('rows can change their action and be removed; an action that this host lacks keeps its row', async () => {
  // Twenty bindings in all. The first has an action that isn't offered here, and the full list is
  // why adding is disabled below.
  const { saved } = await openSection(bind('pushToTalk', 'V'), ...Array(19).fill(bind('inbox', 'F6')))
  const [row] = within(screen.getByRole('list', { name: 'Özel kısayollar' })).getAllByRole('listitem')
  const action = within(row!).getByRole<HTMLSelectElement>('combobox', { name: 'İşlem' })
  expect(action.selectedOptions[0]?.textContent).toBe('Bilinmeyen işlem')
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Kısayol ekle' }).disabled).toBe(true)
  await userEvent.selectOptions(action, 'palette')
  // The key V is kept without gaining Ctrl, and global turns false along with the action.
  expect(saved()[0]![0]).toEqual(bind('palette', 'V'))
  await userEvent.click(within(row!).getByRole('button', { name: /kısayolunu sil/ }))
  // The second save is the removal: twenty rows less one.
  expect(saved()[1]).toHaveLength(19)
})
