import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useSessionStore } from '../../core/account/session'
import { userOf } from '../../core/realtime/fixtures'
import { useUnsentText } from './useUnsentText'

test('a text left behind waits at its place for the one who wrote it', () => {
  useSessionStore.setState({ me: userOf('1') })
  const open = (place: string) => renderHook(() => useUnsentText(place))
  const text = (place: string) => open(place).result.current[0]

  const first = open('report 1')
  act(() => first.result.current[1]('Uyarıldı'))
  first.unmount()
  expect([text('report 1'), text('report 2')]).toEqual(['Uyarıldı', ''])

  // The answer to what was sent comes when the page has long been left, and more has been written since.
  const second = open('report 1')
  act(() => second.result.current[1]('Uyarıldı, dinledi'))
  act(() => first.result.current[1]((current) => (current === 'Uyarıldı' ? '' : current)))
  expect(text('report 1')).toBe('Uyarıldı, dinledi')

  act(() => useSessionStore.setState({ me: userOf('2') }))
  expect(text('report 1')).toBe('')
})
