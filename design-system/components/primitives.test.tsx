import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import type { IconName } from '../icons'
import { Button } from './Button/Button'
import { Chip } from './Chip/Chip'
import { Connections } from './Connections/Connections'
import { EmptyState } from './EmptyState/EmptyState'
import { Icon } from './Icon/Icon'
import { UiLink } from './Link/Link'

test('an icon that does not exist, or only as a member of every object, is drawn as the question mark', () => {
  const drawing = (name: string) => render(<Icon name={name as IconName} />).container.innerHTML
  const help = drawing('help')
  expect(drawing('constructor')).toBe(help)
  expect(drawing('')).toBe(help)
  expect(drawing('home')).not.toBe(help)
})

test('a loading button cannot be pressed and says that it is busy', async () => {
  const press = vi.fn()
  render(
    <Button loading icon="check" onClick={press}>
      Kaydet
    </Button>,
  )
  const button = screen.getByRole('button', { name: 'Kaydet', busy: true })
  await userEvent.click(button)
  expect(press).not.toHaveBeenCalled()
})

test('chips: what can be pressed, by pointer and key', async () => {
  const click = vi.fn()
  const remove = vi.fn()
  render(
    <>
      <Chip selected onClick={click} onRemove={remove}>
        both
      </Chip>
      <Chip onRemove={remove}>removable</Chip>
      <Chip tag onClick={click}>
        tag
      </Chip>
      <Chip disabled onClick={click} onRemove={remove}>
        off
      </Chip>
    </>,
  )
  const both = screen.getByRole('button', { name: 'both', pressed: true })
  both.focus()
  await userEvent.keyboard('{Enter}{Delete}')
  expect([click.mock.calls.length, remove.mock.calls.length]).toEqual([1, 1])

  const removable = screen.getByRole('button', { name: 'removable' })
  expect(removable.hasAttribute('aria-pressed')).toBe(false)
  await userEvent.click(removable)
  expect(remove).toHaveBeenCalledTimes(2)

  expect(screen.queryByRole('button', { name: 'tag' })).toBeNull()
  screen.getByRole('button', { name: 'off' }).focus()
  await userEvent.keyboard('{Enter}{Backspace}')
  expect([click.mock.calls.length, remove.mock.calls.length]).toEqual([1, 2])
})

test('an empty state takes the texts of its kind unless told otherwise', () => {
  render(<EmptyState kind="no-messages" title={null} description={null} headingLevel={3} />)
  screen.getByRole('heading', { level: 3, name: 'Henüz mesaj yok' })
  expect(screen.queryByText(/Sohbeti başlatan/)).toBeNull()
})

test('a link without an address is pressed with Enter', async () => {
  const press = vi.fn()
  render(<UiLink onClick={press}>Ayarlar</UiLink>)
  screen.getByRole('link', { name: 'Ayarlar' }).focus()
  await userEvent.keyboard('{Enter}')
  expect(press).toHaveBeenCalledOnce()
})

test('an account elsewhere becomes a link only over https; an unknown service keeps its name', () => {
  render(
    <Connections
      items={[
        { service: 'github', handle: 'deniz', href: 'https://github.com/deniz' },
        { service: 'website', handle: 'deniz', href: 'javascript:alert(1)' },
        { service: 'mastodon', href: null },
      ]}
    />,
  )
  expect(screen.getAllByRole('link').map((link) => link.getAttribute('aria-label'))).toEqual(['GitHub: deniz'])
  const others = screen.getAllByRole('img').filter((image) => image.tagName === 'SPAN')
  expect(others.map((image) => image.getAttribute('aria-label'))).toEqual(['Web sitesi: deniz', 'mastodon'])
})
