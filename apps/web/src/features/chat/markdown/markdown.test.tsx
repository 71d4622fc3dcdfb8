import { extractLinkHosts } from '@kelva/contract/automodMatcher'
import type { User } from '@kelva/contract/records'
import { seededRandom } from '@kelva/ui'
import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { INITIAL_GATEWAY_STATE, useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { useLinkGuard } from '../../../shell/parts/linkGuard'
import { Markdown } from './Markdown'
import { MarkdownEnvProvider, markdownEnv } from './markdownEnv'

const user = (id: string, displayName: string): User => ({
  id,
  displayName,
  username: displayName,
  avatarUrl: null,
  avatarArt: null,
})
let open: MockInstance<typeof window.open>
const shownText = () => document.body.textContent

beforeEach(async () => {
  await ensureNamespaces(['chat'])
  open = vi.spyOn(window, 'open').mockReturnValue(null)
  useGatewayStore.setState({ ...INITIAL_GATEWAY_STATE, users: { 1: user('1', 'Ayşe') } })
  useLinkGuard.getState().close()
})

test('mentions show names, follow a change of them, and say what is unknown', () => {
  const onUserClick = vi.fn()
  const env = markdownEnv(useGatewayStore.getState, null, 'tr', { onUserClick })
  render(
    <MarkdownEnvProvider env={env}>
      <Markdown content="<@1> <@2> <@&3> <#4> @everyone" />
    </MarkdownEnvProvider>,
  )
  expect(shownText()).toBe('@Ayşe @bilinmeyen-kullanıcı @bilinmeyen-rol #bilinmeyen-kanal @everyone')
  act(() => useGatewayStore.setState({ users: { 1: user('1', 'Ayşegül'), 2: user('2', 'Can') } }))
  expect(shownText()).toContain('@Ayşegül @Can')
  const chip = screen.getByRole('button', { name: '@Can' })
  fireEvent.keyDown(chip, { key: 'Enter' })
  expect(onUserClick).toHaveBeenCalledExactlyOnceWith('2', chip)
})

test('a spoiler stays hidden until it is pressed', () => {
  const onClick = vi.fn()
  render(
    <div onClick={onClick}>
      <Markdown content="||katil||" />
    </div>,
  )
  const spoiler = screen.getByRole('button', { name: 'Spoiler — göstermek için tıkla', expanded: false })
  expect(spoiler.querySelector('[inert][aria-hidden=true]')!.textContent).toBe('katil')
  fireEvent.click(spoiler)
  expect(screen.queryByRole('button')).toBeNull()
  expect(onClick).not.toHaveBeenCalled()
})

test.each([
  ['a paragraph', 'a\n\nb', 'p'],
  ['a heading', '# a', 'h3'],
  ['the last item of a list', '- a\n- b', 'li:last-child'],
  ['a quote', '> a', 'blockquote > p'],
  ['nothing', '', 'div'],
])('the mark of an edited message ends %s', (_, content, place) => {
  render(<Markdown content={content} trailing={<i>düzenlendi</i>} />)
  expect(document.querySelector('i')!.parentElement!.matches(place)).toBe(true)
  expect(document.querySelectorAll('i')).toHaveLength(1)
})

test('an impossible instant is shown as written', () => {
  render(<Markdown content="<t:9999999999999:R>" />)
  expect(shownText()).toBe('<t:9999999999999:R>')
})

test('code takes on its colours, also after it was edited', async () => {
  class InView {
    constructor(readonly tell: (entries: unknown[]) => void) {}
    observe = () => this.tell([{ isIntersecting: true }])
    disconnect() {}
  }
  vi.stubGlobal('IntersectionObserver', InView)
  const { rerender } = render(<Markdown content={'```js\nreturn 1\n```'} />)
  expect(shownText()).toContain('return 1')
  const keyword = () => document.querySelector('.qv-code .k')?.textContent
  await vi.waitFor(() => expect(keyword()).toBe('return'))
  rerender(<Markdown content={'```js\nconst a\n```'} />)
  await vi.waitFor(() => expect(keyword()).toBe('const'))
  expect(document.querySelector('code')!.textContent).toBe('const a')
  vi.unstubAllGlobals()
})

test('a named link asks where it leads; an address shows it', () => {
  render(<Markdown content="[buraya tıkla](https://evil.test/x) https://bare.test" />)
  expect(screen.getByRole('link', { name: 'https://bare.test' }).getAttribute('rel')).toBe('noopener noreferrer ugc')
  fireEvent.click(screen.getByRole('link', { name: 'buraya tıkla' }))
  expect(useLinkGuard.getState().url).toBe('https://evil.test/x')
  expect(open).not.toHaveBeenCalled()
})

test('nothing in an address can reverse it', () => {
  render(<Markdown content={'\u202ehttps://evil.test/\u202emoc.elgoog//:sptth'} />)
  expect(screen.getByRole('link', { name: 'https://evil.test/moc.elgoog//:sptth' }).firstElementChild!.tagName).toBe(
    'BDI',
  )
})

test('automatic moderation sees every link that can be clicked, however it is formatted', () => {
  const random = seededRandom(7)
  const pieces =
    '|| __ _ ** * ~~ ` `` \\ ( ) [ ]( < > \n > - # a 1 . ’ " \u200b @ https://a.test https://b.test/c HTTPS://c.test'
  const { container, rerender } = render(<Markdown content="" />)
  let links = 0
  for (let run = 0; run < 1500; run++) {
    const written = Array.from({ length: 10 }, () => pieces.split(' ')[Math.floor(random() * pieces.split(' ').length)])
    const content = written.join(random() < 0.3 ? ' ' : '')
    rerender(<Markdown content={content} />)
    const drawn = [...container.querySelectorAll('a')].map(({ hostname }) => hostname)
    const seen = extractLinkHosts(content)
    for (const host of drawn) expect(seen, content).toContain(host.replace(/[^a-z0-9]+$/, ''))
    links += drawn.length
  }
  expect(links).toBeGreaterThan(1000)
})
