import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { COPIED, ownFolder } from './ownFolder'

const folder = mkdtempSync(join(tmpdir(), 'kelva-build-'))
afterEach(() => rmSync(folder, { recursive: true, force: true }))

const begin = (into = folder) => (ownFolder(into).buildStart as () => void)()

test('a build empties no folder that holds something else', () => {
  mkdirSync(join(folder, 'assets'), { recursive: true })
  writeFileSync(join(folder, 'index.html'), 'Somebody’s page')
  expect(() => begin()).toThrow(folder)
  mkdirSync(join(folder, '_cinema'))
  expect(() => begin()).not.toThrow()
  rmSync(folder, { recursive: true })
  expect(() => begin()).not.toThrow()
  mkdirSync(folder)
  expect(() => begin()).not.toThrow()
  expect(() => begin(COPIED)).toThrow(COPIED)
})
