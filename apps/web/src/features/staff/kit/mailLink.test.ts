import { expect, test } from 'vitest'
import { mailLink } from './mailLink'

test('nobody adds a recipient to an answer through their own address', () => {
  expect(mailLink('ada.gunes+kelva@posta.example')).toBe('mailto:ada.gunes+kelva@posta.example')
  const link = new URL(mailLink('x?bcc=spy@evil.example,y&cc=z@evil.example', 'Re: KELVA — soru & yanıt'))
  expect([...link.searchParams]).toEqual([['subject', 'Re: KELVA — soru & yanıt']])
  expect(link.pathname).not.toContain(',')
})

test('half a character in what somebody sent closes the inbox to nobody', () => {
  expect(mailLink('a\ud83d@b.c', 'Re: \ud83d')).toBe('mailto:a%EF%BF%BD@b.c?subject=Re%3A%20%EF%BF%BD')
})
