/*
 * Opens the discovery section against a mocked API and takes a listed but no longer eligible
 * community out of the directory. It checks the text of each requirement first, then the request,
 * and last the state of the switch after the change.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { DiscoverySection } from './DiscoverySection'

// The expectations compare translated text, so the namespaces have to be loaded before rendering.
beforeAll(() => ensureNamespaces(['communitySettings', 'community', 'discover']))

test('a community that no longer meets the requirements leaves the directory, and gets links to what is missing', async () => {
  // Both mocks share this object: the patch turns `discoverable` off, and the next get reports it.
  const state = {
    discoverable: true,
    eligible: false,
    blockedByStaff: false,
    requirements: [
      { id: 'age', met: true, required: 7, current: 30 },
      { id: 'members', met: false, required: 5 },
      { id: 'rules', met: false },
      { id: 'safety', met: true },
      { id: 'future', met: false },
    ],
  }
  // Answers with a copy, so that the later change to `state` does not alter a result already
  // handed out.
  vi.spyOn(api, 'get').mockImplementation(async () => ({ ...state }) as never)
  const patch = vi.spyOn(api, 'patch').mockImplementation(async () => {
    state.discoverable = false
    return {} as never
  })
  await openApp(<DiscoverySection communityId="5" />)
  const rows = (await screen.findAllByRole('listitem')).map((row) => row.textContent)
  // Of the three unmet rows only `rules` ends in a fix link. `members` has no current number and
  // reads as 0, and the unknown `future` falls back to the general label without a caption.
  expect(rows).toEqual([
    'En az 7 günlük olmalıTopluluk 30 günlük.Tamam',
    'En az 5 üyeŞu an 0 üye var.Eksik',
    'Bir kurallar kanalıGenel Bakış’ta bir kurallar kanalı seç.EksikDüzelt',
    'Son 90 günde güvenlik ihlali olmamalıİhlal kaydı yok.Tamam',
    'Başka bir gereksinimEksik',
  ])
  const listing = screen.getByRole<HTMLButtonElement>('switch')
  // The second click must not send anything: exactly one patch is expected.
  await userEvent.dblClick(listing)
  await screen.findByText('Topluluğun Keşfet’ten kaldırıldı.')
  expect(patch.mock.calls).toEqual([['/communities/5', { discoverable: false }]])
  // No longer listed and still not eligible, the community cannot switch itself back on.
  await waitFor(() => expect([listing.getAttribute('aria-checked'), listing.disabled]).toEqual(['false', true]))
  screen.getByText('Listelenmek için önce tüm gereksinimleri karşıla.')
})
