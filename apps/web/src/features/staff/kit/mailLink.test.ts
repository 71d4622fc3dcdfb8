import { expect, test } from 'vitest'
import { mailLink } from './mailLink'

test('nobody adds a recipient to an answer through their own address', () => {
  expect(mailLink('ada.gunes+kelva@posta.example')).toBe('mailto:ada.gunes+kelva@posta.example')
  const link = new URL(mailLink('x?bcc=spy@evil.example,y&cc=z@evil.example', 'Re: KELVA — soru & yanıt'))
  expect([...link.searchParams]).toEqual([['subject', 'Re: KELVA — soru & yanıt']])
  expect(link.pathname).not.toContain(',')
})
