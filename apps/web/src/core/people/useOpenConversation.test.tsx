/*
 * Clicks two people in a row while both server answers are held back, then releases the answers
 * one by one. The address shows whether an answer was allowed to navigate.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { openApp } from '../../shell/testApp'
import { api } from '../server/api'
import { useOpenConversation } from './useOpenConversation'

function People() {
  const openConversation = useOpenConversation()
  return ['7', '8'].map((id) => (
    <button key={id} type="button" onClick={() => openConversation(id)}>
      {id}
    </button>
  ))
}

test('if two people are chosen in a hurry, the user gets to the last one', async () => {
  const answers: ((conversation: unknown) => void)[] = []
  // Each request stays open until its resolver is called; they are stored in click order, so index
  // 0 belongs to person 7.
  vi.spyOn(api, 'post').mockImplementation(() => new Promise((resolve) => answers.push(resolve as never)))
  const { address } = await openApp(<People />, '/friends')
  for (const id of ['7', '8']) fireEvent.click(screen.getByRole('button', { name: id }))
  const answer = (index: number, id: string) => act(async () => answers[index]!({ id, type: 'DM', recipients: [] }))
  // Person 8 is already the latest choice, so this answer must not navigate.
  await answer(0, '70')
  expect(address()).toBe('/friends')
  await answer(1, '80')
  expect(address()).toBe('/messages/80')
})
