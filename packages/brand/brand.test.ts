import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { BRAND } from './index'

test('every registered file has been drawn', () => {
  const { logoMasters, ...sized } = BRAND
  const files = [logoMasters, ...Object.values(sized).flatMap((stems) => Object.values(stems))].flatMap((set) =>
    Object.values(set as Record<string, string>),
  )
  expect(files).toHaveLength(60)
  expect(files.filter((file) => !existsSync(`${import.meta.dirname}/assets/${file}`))).toEqual([])
})
