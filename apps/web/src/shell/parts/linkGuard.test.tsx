import { ForeignLink, LinkGuardProvider } from '@kelva/ui'
import { act, fireEvent, render, screen } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { linkOrigin } from '../../core/host/config'
import { GuardedLinks } from './GuardedLinks'
import { guardLink, openGuardedLink, openOwnPagesWith, showsHost, trustHost, useLinkGuard } from './linkGuard'

let open: MockInstance<typeof window.open>

beforeEach(() => {
  open = vi.spyOn(window, 'open').mockReturnValue(null)
  useLinkGuard.getState().close()
})

test.each([
  ['its own address', 'https://iyi.test/a', 'https://iyi.test/a?b', true],
  ['its host alone', ' IYI.test ', 'https://iyi.test/', true],
  ['a Turkish host', 'https://çiçek.test', 'https://çiçek.test/', true],
  ['a title', 'Kazandın!', 'https://evil.test/', false],
  ['a picture alone', '', 'https://evil.test/', false],
  ['another host', 'https://iyi.test', 'https://evil.test/', false],
  ['a name before the host', 'https://iyi.test@evil.test', 'https://iyi.test@evil.test/', false],
  ['a name with a port', 'https://iyi.test:1@evil.test', 'https://iyi.test:1@evil.test', false],
  ['letters of another alphabet', 'https://іyi.test', 'https://іyi.test/', false],
  ['a turned address', '\u202ehttps://iyi.test', 'https://iyi.test/', false],
])('a link with %s for its text (%s) shows that it leads to %s: %s', (_, shown, address, shows) => {
  expect(showsHost(shown, address)).toBe(shows)
})

test('a disguised link asks, whichever button opens it; the right one opens nothing', () => {
  render(
    <LinkGuardProvider value={guardLink}>
      <ForeignLink href="https://evil.test/">iyi.test</ForeignLink>
    </LinkGuardProvider>,
  )
  const press = (type: string, button: number) => {
    useLinkGuard.getState().close()
    const wasPrevented = !fireEvent(
      screen.getByRole('link'),
      new MouseEvent(type, { button, bubbles: true, cancelable: true }),
    )
    return wasPrevented && useLinkGuard.getState().url
  }
  expect([press('click', 0), press('auxclick', 1)]).toEqual(['https://evil.test/', 'https://evil.test/'])
  expect(press('auxclick', 2)).toBe(false)
})

test('a trusted host vouches for those below it, and no other scheme is followed', () => {
  trustHost('good.test')
  openGuardedLink('https://sub.good.test/', true)
  openGuardedLink('https://notgood.test/', false)
  openGuardedLink('javascript:alert(1)', false)
  expect(open.mock.calls.map(([url]) => url)).toEqual(['https://sub.good.test/', 'https://notgood.test/'])
  openGuardedLink('https://notgood.test/', true)
  expect(useLinkGuard.getState().url).toBe('https://notgood.test/')
})

test('in an app, links to its own pages open in it, and files of the same address outside', () => {
  const opened = vi.fn()
  openOwnPagesWith(opened)
  openGuardedLink(`${linkOrigin}/c/1/2/3`, true)
  openGuardedLink(`${linkOrigin}/api/v1/files/7`, false)
  render(
    <LinkGuardProvider value={guardLink}>
      <ForeignLink href={`${linkOrigin}/u/ece`}>{linkOrigin}/u/ece</ForeignLink>
    </LinkGuardProvider>,
  )
  expect(fireEvent.click(screen.getByRole('link'))).toBe(false)
  expect(opened.mock.calls).toEqual([['/c/1/2/3'], ['/u/ece']])
  expect(open.mock.calls.map(([url]) => url)).toEqual([`${linkOrigin}/api/v1/files/7`])
  openOwnPagesWith(null)
})

test('the newest 200 trusted hosts are kept, whatever was in the storage', () => {
  localStorage.setItem('kelva.trustedDomains', '{"a":1}')
  for (let host = 0; host <= 200; host++) trustHost(`h${host}.test`)
  openGuardedLink('https://h0.test', true)
  expect(useLinkGuard.getState().url).toBe('https://h0.test')
  openGuardedLink('https://h1.test', true)
  expect(open).toHaveBeenCalledOnce()
})

test('the dialog opens the link, trusts its host only when asked to, and stays with its page', async () => {
  const router = createMemoryRouter([{ path: '*', element: <GuardedLinks>{null}</GuardedLinks> }])
  render(<RouterProvider router={router} />)
  const visit = async (trust: boolean) => {
    act(() => openGuardedLink('https://yeni.test/sayfa', true))
    const confirm = await screen.findByRole('button', { name: 'Siteye git' })
    if (trust) fireEvent.click(screen.getByRole('checkbox', { name: 'Bu alan adına güven (yeni.test)' }))
    fireEvent.click(confirm)
    await vi.waitFor(() => expect(useLinkGuard.getState().url).toBeNull())
  }
  await visit(false)
  expect(localStorage.getItem('kelva.trustedDomains')).toBeNull()
  await visit(true)
  expect(localStorage.getItem('kelva.trustedDomains')).toBe('["yeni.test"]')
  expect(open).toHaveBeenCalledTimes(2)
  act(() => openGuardedLink('https://baska.test', true))
  await act(() => router.navigate('/baska'))
  expect(useLinkGuard.getState().url).toBeNull()
})
