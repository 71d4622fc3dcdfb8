/*
 * Tests the prompt through its host, with real clicks and keys on the Turkish texts: putting it
 * off, ignoring stray keys, and saving. Each sign-in uses a different account id, because a snooze
 * is kept per account and would otherwise hide the prompt from a later test.
 */
import { HOUR_MS } from '@kelva/contract/durations'
import type { User } from '@kelva/contract/records'
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { applySession, useSessionStore } from '../core/account/session'
import { ApiError, api } from '../core/server/api'
import { BirthDatePromptHost } from './BirthDatePromptHost'
import { isBirthDatePromptSnoozed } from './birthPromptSnooze'
import { openScreen } from './testScreen'

/**
 * The cast leaves out the rest of the user; the host reads just these fields to decide whether to
 * ask.
 */
const signIn = (id: string) => applySession({ accessToken: 'a', user: { id, birthDateMissing: true } as User })
// Loaded on first use; a slow machine would take longer than a test waits.
beforeAll(() => import('./BirthDatePrompt'))

test('“later” lasts a day, for this account only', async () => {
  signIn('1')
  await openScreen(<BirthDatePromptHost />)
  await userEvent.click(await screen.findByRole('button', { name: 'Daha sonra' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Checks both sides of the day by passing a later time instead of waiting: still snoozed after
  // 23 hours, no longer after 25.
  expect(isBirthDatePromptSnoozed('1', Date.now() + 23 * HOUR_MS)).toBe(true)
  expect(isBirthDatePromptSnoozed('1', Date.now() + 25 * HOUR_MS)).toBe(false)
  // Account 2 is asked at once, in the same mounted host that has just been dismissed for account
  // 1.
  signIn('2')
  expect(await screen.findByRole('dialog')).toBeTruthy()
})

test('keys that were meant for the page do not answer it', async () => {
  signIn('4')
  await openScreen(<BirthDatePromptHost />)
  await screen.findByRole('dialog')
  // Space and Enter could press a focused button, and Escape could close the dialog; none of them
  // may do so here.
  await userEvent.keyboard(' {Enter}{Escape}')
  expect(screen.getByRole('dialog')).toBeTruthy()
})

test('a child’s date goes to the server, and a date given on another device counts', async () => {
  signIn('3')
  // The server's refusal stands for a date already given elsewhere, so saving must end as a
  // success.
  const put = vi.spyOn(api, 'put').mockRejectedValue(new ApiError(409, 'CONFLICT', ''))
  await openScreen(<BirthDatePromptHost />)
  const save = await screen.findByRole('button', { name: 'Kaydet' })
  // Saving with nothing chosen shows the error and sends no request.
  await userEvent.click(save)
  expect(screen.getByRole('alert').textContent).toBe('Doğum tarihinin ayını ve yılını seç.')
  expect(put).not.toHaveBeenCalled()
  // Twelve years back is a child's year, which the form must let through.
  const year = new Date().getFullYear() - 12
  await userEvent.selectOptions(screen.getByLabelText('Ay'), '1')
  await userEvent.selectOptions(screen.getByLabelText('Yıl'), String(year))
  await userEvent.click(save)
  // The second argument of the call is the body: the chosen strings arrive as numbers.
  expect(put.mock.calls[0]?.[1]).toEqual({ dateOfBirth: { year, month: 1 } })
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(useSessionStore.getState().me?.birthDateMissing).toBe(false)
})
