import { act, fireEvent, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession, useSessionStore } from '../core/account/session'
import { ME } from '../core/realtime/fixtures'
import { ApiError, api } from '../core/server/api'
import { SidebarUserPanel } from './SidebarUserPanel'
import { openApp } from './testApp'

const stored = { emoji: '☕', text: 'Mola', expiresAt: null }

beforeEach(() => applySession({ accessToken: 'token', user: { ...ME, status: 'invisible', customStatus: stored } }))

const press = (name: string | RegExp) => act(async () => fireEvent.click(screen.getByRole('button', { name })))

async function openDialog() {
  const identity = screen.getByRole('button', { name: 'Ada, durumunu değiştir' })
  await act(async () => fireEvent.keyDown(identity, { key: 'Enter' }))
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Özel durumu düzenle' }))
  return screen.findByRole<HTMLInputElement>('textbox', { name: 'Durum' })
}

test('the dock shows what the user chose, whatever others see', async () => {
  await openApp(<SidebarUserPanel />)
  screen.getByText('☕ Mola')
  screen.getByRole('img', { name: 'Görünmez' })
})

test.each([
  ['Yemekte', { emoji: '☕', text: 'Yemekte', expiresAt: null }],
  ['', { emoji: '☕', text: '', expiresAt: null }],
])('the custom status "%s" is saved until it is taken back', async (text, customStatus) => {
  const patch = vi.spyOn(api, 'patch').mockResolvedValue({ ...ME, customStatus })
  await openApp(<SidebarUserPanel />)
  fireEvent.change(await openDialog(), { target: { value: text } })
  fireEvent.click(screen.getByRole('radio', { name: 'Asla' }))
  await press('Kaydet')
  expect(patch).toHaveBeenCalledWith('/users/@me', { customStatus })
  expect(useSessionStore.getState().me?.customStatus).toEqual(customStatus)
})

test('an emptied status is cleared, and a refusal keeps what was typed', async () => {
  const patch = vi.spyOn(api, 'patch').mockRejectedValue(new ApiError(500, 'X', 'Olmadı'))
  await openApp(<SidebarUserPanel />)
  const text = await openDialog()
  fireEvent.change(text, { target: { value: '' } })
  await press('Emojiyi kaldır')
  await press('Kaydet')
  expect(patch).toHaveBeenCalledWith('/users/@me', { customStatus: null })
  await screen.findByText('Olmadı')
  expect(text.isConnected).toBe(true)
  expect(useSessionStore.getState().me?.customStatus).toEqual(stored)
})
