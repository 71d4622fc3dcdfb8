/*
 * Follows the reminder through its life: shown for an unverified address, used to request another
 * link, and gone once the session says that the address is verified.
 */
import type { User } from '@kelva/contract/records'
import { act, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { useSessionStore } from '../../core/account/session'
import { api } from '../../core/server/api'
import { openApp } from '../../shell/testApp'
import { VerifyEmailBanner } from './VerifyEmailBanner'

test('people are reminded of an unverified address until it is verified', async () => {
  const post = vi.spyOn(api, 'post').mockResolvedValue(undefined)
  // Only the fields needed here are given, hence the cast.
  const me = { id: '1', displayName: 'Ada', emailVerified: false } as User
  useSessionStore.setState({ me })
  await openApp(<VerifyEmailBanner />)
  await userEvent.click(await screen.findByRole('button', { name: 'Bağlantıyı tekrar gönder' }))
  expect(post).toHaveBeenCalledWith('/auth/resend-verification')
  expect(await screen.findByText('Yeni doğrulama bağlantısı gönderildi.')).toBeTruthy()
  // The store is changed from outside React, so `act` lets the banner render again before the
  // check.
  act(() => useSessionStore.setState({ me: { ...me, emailVerified: true } }))
  expect(screen.queryByText(/doğrulamadın/)).toBeNull()
})
