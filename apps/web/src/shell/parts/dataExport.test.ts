import { expect, test } from 'vitest'
import { downloadLink } from './dataExport'

test.each([
  ['/api/v1/data-exports/a1', `${location.origin}/api/v1/data-exports/a1`],
  ['https://files.example/a.zip', 'https://files.example/a.zip'],
  ['http://files.example/a.zip', undefined],
  ['javascript:alert(1)', undefined],
  [null, undefined],
])('a file at %s is fetched from %s', (address, link) => {
  expect(downloadLink(address)).toBe(link)
})
