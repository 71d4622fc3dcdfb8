import { expect, test } from 'vitest'
import { mailLink } from './mailLink'

test('an address cannot add recipients to an answer', () => {
  expect(mailLink('ada.gunes+kelva@posta.example')).toBe('mailto:ada.gunes+kelva@posta.example')
  const link = new URL(mailLink('x?bcc=spy@evil.example,y&cc=z@evil.example', 'Re: KELVA — soru & yanıt'))
  expect([...link.searchParams]).toEqual([['subject', 'Re: KELVA — soru & yanıt']])
  expect(link.pathname).not.toContain(',')
})

test('half a character in a message does not break the inbox', () => {
  expect(mailLink('a\ud83d@b.c', 'Re: \ud83d')).toBe('mailto:a%EF%BF%BD@b.c?subject=Re%3A%20%EF%BF%BD')
})
