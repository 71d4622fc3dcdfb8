/*
 * Checks that the preview and the avatar field tint the initials alike, and that typing a name
 * does not change the tint.
 */
import { screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { ME } from '../../../core/realtime/fixtures'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { ProfilesSection } from './ProfilesSection'

test('initials keep their colour beside the preview and while a name is typed', async () => {
  // Requests stay pending for good, so the editor works from the session's user alone.
  vi.spyOn(api, 'get').mockReturnValue(new Promise(() => {}))
  // With neither picture nor art, the avatars fall back to initials.
  applySession({ accessToken: 'token', user: { ...ME, avatarUrl: null, avatarArt: null } })
  await ensureNamespaces(['profile', 'social', 'settings'])
  await openApp(<ProfilesSection />)
  const colours = () =>
    [...document.querySelectorAll<HTMLElement>('.qv-avatar [style*="--qv-tint"]')].map(({ style }) =>
      style.getPropertyValue('--qv-tint'),
    )
  // The first tint is the reference; comparing whole lists also proves that exactly two tinted
  // avatars exist.
  const [preview] = colours()
  expect(colours()).toEqual([preview, preview])
  await userEvent.type(screen.getByRole('textbox', { name: 'Görünen ad' }), ' Ay')
  expect(colours()).toEqual([preview, preview])
})
