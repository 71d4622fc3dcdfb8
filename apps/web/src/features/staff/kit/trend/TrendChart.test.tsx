/*
 * Reads the chart the way people do, by keyboard, pointer and table, and takes the selected day
 * from the text of the live region. `draw` renders it with a format that adds `!`, so formatted
 * values can be told from raw ones.
 */
import { fireEvent, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test } from 'vitest'
import { ensureNamespaces } from '../../../../core/texts/i18n'
import { TrendChart, type TrendChartProps } from './TrendChart'

const DAYS = ['2026-12-30', '2026-12-31', '2027-01-01']
const series = (...values: (number | null)[]) => values.map((value, index) => ({ day: DAYS[index] ?? '', value }))
const draw = (props: Partial<TrendChartProps>) =>
  render(<TrendChart title="Hesap" points={[]} format={(value) => (value == null ? '—' : `${value}!`)} {...props} />)
const said = (container: HTMLElement) => container.querySelector('[aria-live]')?.textContent

beforeAll(() => ensureNamespaces(['staff']))

test('the arrow keys move along the days, and each day is announced', async () => {
  const user = userEvent.setup()
  const { container } = draw({ points: series(4, 9, null) })
  const plot = screen.getByRole('group', {
    name: 'Hesap: son 3 günün günlük çizgi grafiği, en yüksek 9!, son gün —',
  })
  await user.tab()
  expect(document.activeElement).toBe(plot)
  // Focus alone selects the newest day, and a missing value is announced in words instead of the
  // dash of the format.
  expect(said(container)).toBe('1 Ocak Cum: Veri yok')
  await user.keyboard('{ArrowLeft}')
  expect(said(container)).toBe('31 Aralık Per: 9!')
  // `ArrowLeft` on the first day stays there: the index -1 is raised to 0.
  await user.keyboard('{Home}{ArrowLeft}')
  expect(said(container)).toBe('30 Aralık Çar: 4!')
  // The plot has the focus, so a leaving pointer must not clear the day.
  fireEvent.pointerLeave(plot)
  expect(said(container)).toBe('30 Aralık Çar: 4!')
  await user.keyboard('{Escape}')
  expect(said(container)).toBe('')
  expect(document.activeElement).toBe(plot)
})

test('a tapped day stays selected, and with a mouse the selection follows the pointer', () => {
  const { container } = draw({ points: series(4, 9, 2) })
  const plot = screen.getByRole('group', { name: /^Hesap/ })
  // A test DOM has no layout, so the pointer positions below need a box to be measured against.
  plot.getBoundingClientRect = () => new DOMRect(0, 0, 320, 148)
  fireEvent.pointerMove(plot, { clientX: 180, pointerType: 'mouse' })
  expect(said(container)).toBe('31 Aralık Per: 9!')
  fireEvent.pointerLeave(plot)
  expect(said(container)).toBe('')

  fireEvent.pointerDown(plot, { clientX: 50, pointerType: 'touch' })
  // Lifting the finger focuses the plot, which is why the next leave keeps the day; with the mouse
  // above there was no focus, and the day was cleared.
  fireEvent.pointerUp(plot, { clientX: 50, pointerType: 'touch' })
  fireEvent.pointerLeave(plot)
  expect(said(container)).toBe('30 Aralık Çar: 4!')
})

test('the table has the newest day first', async () => {
  draw({ points: series(4, null, 2) })
  expect(screen.queryByRole('table')).toBeNull()
  await userEvent.click(screen.getByText('Tabloyu göster'))
  const rows = within(await screen.findByRole('table')).getAllByRole('row')
  expect(rows.map((row) => row.textContent)).toEqual(['GünHesap', '1 Ocak Cum2!', '31 Aralık Per—', '30 Aralık Çar4!'])
})

test('a chart without days shows its grid and says that there is no data', async () => {
  const { container } = draw({ yMax: 12 })
  expect([...container.querySelectorAll('svg text')].map((text) => text.textContent)).toEqual([
    '0!',
    '5!',
    '10!',
    '15!',
  ])
  // Without points the last index is -1. `ArrowLeft` and `End` store 0, which is cut back to -1
  // when it is read, so no day is found.
  await userEvent.tab()
  await userEvent.keyboard('{ArrowLeft}{End}')
  expect(said(container)).toBe('')
})
