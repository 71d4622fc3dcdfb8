/*
 * Renders a poll and votes as a user would, by mouse and keyboard, then checks what `onVote`
 * receives and which percentages are on the page.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { Poll, type PollProps } from './Poll'

/**
 * Each option has one vote, so each share is a third unless `totalVotes` says otherwise. `mine`
 * lists the ids the user has already chosen.
 */
const options = (mine: string[] = []) =>
  ['a', 'b', 'c'].map((id) => ({ id, label: `Seçenek ${id}`, votes: 1, mine: mine.includes(id) }))
const show = (props: Partial<PollProps>) => {
  const onVote = vi.fn()
  render(<Poll question="Hangisi?" options={options()} onVote={onVote} {...props} />)
  return onVote
}
const percents = () => [...document.querySelectorAll('.qv-poll-percent')].map((percent) => percent.textContent)

test('one choice is sent at once and can be changed', async () => {
  const user = userEvent.setup()
  const onVote = show({ options: options(['b']) })
  expect(percents()).toEqual(['33%', '33%', '33%'])
  await user.click(screen.getByText('Seçenek a'))
  // Someone who has voted must first ask to change the vote; until then a click on an option sends
  // nothing.
  expect(onVote).not.toHaveBeenCalled()
  await user.click(screen.getByRole('button', { name: 'Oyu değiştir' }))
  await user.click(screen.getByRole('button', { name: /Seçenek b/, pressed: true }))
  // Choosing the present option again still sends it, and the choice closes afterwards.
  expect(onVote).toHaveBeenCalledExactlyOnceWith(['b'])
  expect(screen.queryByRole('button', { name: /Seçenek/ })).toBeNull()
})

test('several choices are sent together, beginning with the present ones', async () => {
  const user = userEvent.setup()
  const onVote = show({ multiple: true, options: options(['b']) })
  await user.click(screen.getByRole('button', { name: 'Oyu değiştir' }))
  await user.click(screen.getByRole('checkbox', { name: /Seçenek b/, checked: true }))
  // Unticking b leaves nothing chosen, and an empty vote cannot be sent.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Oy ver' }).disabled).toBe(true)
  screen.getByRole('checkbox', { name: /Seçenek c/ }).focus()
  await user.keyboard(' ')
  await user.click(screen.getByRole('button', { name: 'Oy ver' }))
  expect(onVote).toHaveBeenCalledExactlyOnceWith(['c'])
})

test('hidden results show after the vote or the end', () => {
  show({ hideResultsUntilVoted: true })
  expect(percents()).toEqual([])
  expect(document.body.textContent).toContain('3 oy · Sonuçlar oy verince görünür')
  // The first poll is still on the page but shows no percentages, so the three values come from
  // this one: 1 of 4 votes is 25%, where the sum of the options would give 33%.
  show({ hideResultsUntilVoted: true, ended: true, totalVotes: 4 })
  expect(percents()).toEqual(['25%', '25%', '25%'])
})
