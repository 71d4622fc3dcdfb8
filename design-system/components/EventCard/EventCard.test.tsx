/*
 * Checks the event card through what the viewer gets: its texts, the accessible name of its date
 * badge and the calls it makes on click and key. A fixed moment is passed as now, so the results
 * do not depend on the day the tests run. Without a locale provider the texts are expected in
 * Turkish.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { loadUiEnglish, UiLocaleProvider } from '../../locale'
import { EventCard, type EventCardProps } from './EventCard'

/**
 * Months count from 0, so this is 31 March 2027, half an hour before midnight in the device's
 * zone. Tomorrow is then in another month, which a plain comparison of day numbers would miss.
 */
const NOW = new Date(2027, 2, 31, 23, 30)
const shown = (props: Partial<EventCardProps>) => (
  <EventCard title="Bahar Turnuvası" start={new Date(2027, 3, 1, 20)} now={NOW} {...props} />
)

test('the start is given relative to the viewer’s day, in the time format of the language', async () => {
  const { rerender } = render(shown({}))
  expect(screen.getByText('Yarın 20:00')).toBeTruthy()
  expect(screen.getByRole('img', { name: '1 Nisan 2027 Perşembe' }).textContent).toBe('1Nis')
  // This moment is 00:30 on 1 April in Istanbul, at UTC+3, but 17:30 on 31 March in New York, at
  // UTC-4, so the same start must give two different badges.
  rerender(shown({ start: '2027-03-31T21:30:00Z', timeZone: 'Europe/Istanbul' }))
  expect(screen.getByRole('img', { name: '1 Nisan 2027 Perşembe' }).textContent).toBe('1Nis')
  rerender(shown({ start: '2027-03-31T21:30:00Z', timeZone: 'America/New_York' }))
  expect(screen.getByRole('img', { name: '31 Mart 2027 Çarşamba' }).textContent).toBe('31Mar')
  rerender(shown({ start: new Date(2027, 2, 31, 19) }))
  expect(screen.getByText('Bugün 19:00')).toBeTruthy()
  rerender(shown({ start: new Date(2027, 3, 2, 20) }))
  expect(screen.getByText('Cuma 20:00')).toBeTruthy()
  await loadUiEnglish('en')
  rerender(<UiLocaleProvider locale="en">{shown({})}</UiLocaleProvider>)
  // The pattern has \s before PM because the formatter may put a narrow no-break space there.
  expect(await screen.findByText(/^Tomorrow 8:00\sPM$/)).toBeTruthy()
})

test.each<[string, Partial<EventCardProps>, string | null]>([
  ['the listed people are counted', { interested: ['1', '2'].map((id) => ({ id, name: id })) }, '2 ilgileniyor'],
  ['the given count wins, in short', { interestedCount: 1500 }, '1.5K ilgileniyor'],
  ['nobody is not counted', { interested: [{ id: '1', name: '1' }], interestedCount: 0 }, null],
])('%s', (_, props, expected) => {
  render(shown(props))
  // A missing count gives null, so the last case proves that a given 0 wins over the one listed
  // person.
  expect(screen.queryByText(/ ilgileniyor$/)?.textContent ?? null).toBe(expected)
})

test('the card opens by click and key, and never through its button', async () => {
  const onOpen = vi.fn()
  const onToggleInterest = vi.fn()
  render(shown({ going: true, live: true, onOpen, onToggleInterest }))
  expect(screen.queryByText('Sahne')).toBeNull()
  await userEvent.click(screen.getByRole('button', { name: 'İlgileniyorsun' }))
  // The click left the focus on the button, so the space bar presses it again. The going prop
  // stays true in between, which is why both calls ask for false.
  await userEvent.keyboard(' ')
  expect(onToggleInterest.mock.calls).toEqual([[false], [false]])
  expect(onOpen).not.toHaveBeenCalled()
  // The click lands on a text inside the card and bubbles up to it; together with Enter on the
  // focused card that makes two calls.
  await userEvent.click(screen.getByText('ŞİMDİ'))
  screen.getByRole('article', { name: 'Bahar Turnuvası' }).focus()
  await userEvent.keyboard('{Enter}')
  expect(onOpen).toHaveBeenCalledTimes(2)
})
