import { expect, test } from 'vitest'
import { writeOptimistically } from './optimistic'

test('undoing puts back only what nobody has changed since', () => {
  let record: { name: string; muted: boolean; level?: string } = { name: 'a', muted: false }
  const undo = writeOptimistically(
    () => record,
    (changes) => {
      record = { ...record, ...changes }
    },
    { name: 'b', muted: true, level: 'ALL' },
  )
  expect(record).toEqual({ name: 'b', muted: true, level: 'ALL' })
  record = { ...record, name: 'from the server' }
  undo()
  expect(record).toEqual({ name: 'from the server', muted: false, level: undefined })
})
