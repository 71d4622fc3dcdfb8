import type { MessageRecord } from '@kelva/contract/records'
import { expect, test, vi } from 'vitest'
import { keepMessages } from './keptMessages'

test('what closed tabs have not sent waits a day for the next page, except for what was sent or withdrawn since', async () => {
  const held: { name: string }[] = []
  const request = vi.fn(async (name: string) => void held.push({ name }))
  vi.stubGlobal('navigator', { locks: { request, query: async () => ({ held }) } })
  const hour = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString()
  const unsentIn = (...keys: string[]) =>
    keys.map((key) => ({ key, createdAt: hour(key === 'old' ? 25 : 23) }) as MessageRecord)
  function openTab(unsent: MessageRecord[]) {
    let tell = () => {}
    const { takeLeft } = keepMessages(
      () => unsent,
      (listener) => {
        tell = listener
      },
    )
    const change = (next: MessageRecord[]) => {
      unsent = next
      tell()
    }
    change(unsent)
    async function taken() {
      const keys: string[] = []
      await takeLeft((messages) => keys.push(...messages.map(({ key }) => key)))
      return keys
    }
    return { change, taken }
  }
  const [first, , third] = [unsentIn('a', 'b', 'old'), unsentIn('c'), unsentIn('d')].map(openTab)
  // In the background this one is sent after all.
  first!.change(unsentIn('b', 'old'))
  // The last tab is only in the background.
  held.splice(0, 2)
  const next = openTab([])
  expect((await next.taken()).sort()).toEqual(['b', 'c'])
  expect(await next.taken()).toEqual([])
  expect(await third!.taken()).toEqual([])
  held.length = 0
  expect(await next.taken()).toEqual(['d'])
})
