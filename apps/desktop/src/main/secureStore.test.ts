// @vitest-environment node
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createSecureStore } from './secureStore'

/**
 * Hoisted because the mock factory below runs before the ordinary statements of this module.
 */
const system = vi.hoisted(() => ({ canEncrypt: true }))
vi.mock('electron', () => ({
  safeStorage: {
    isEncryptionAvailable: () => system.canEncrypt,
    // Hex keeps the token's own text out of the file, so the test can search the file for it. It
    // also contains no colon, which decryptString splits at.
    encryptString: (text: string) => Buffer.from(`sealed:${Buffer.from(text).toString('hex')}`),
    decryptString: (bytes: Buffer) => {
      const [seal, text = ''] = bytes.toString().split(':')
      if (seal !== 'sealed') throw new Error('not sealed here')
      return Buffer.from(text, 'hex').toString()
    },
  },
}))

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelva-'))
  system.canEncrypt = true
  vi.spyOn(console, 'warn').mockReturnValue()
})
afterEach(() => rmSync(folder, { recursive: true }))

test('a sign-in outlives a restart, a sign-out ends it and leaves the known device', () => {
  const store = createSecureStore(folder)
  store.set('refresh')
  store.device.set('device')
  expect(readFileSync(join(folder, 'session.bin'), 'utf8')).not.toContain('refresh')
  // A second store on the same folder stands for the restart: its memory is empty, so the token
  // must come from the file.
  expect(createSecureStore(folder).get()).toBe('refresh')

  // An empty text is turned into null and removes session.bin. The device token lies in a file of
  // its own and stays.
  store.set('')
  const next = createSecureStore(folder)
  expect([next.get(), next.device.get()]).toEqual([null, 'device'])
})

test('where the system cannot encrypt, nothing is written and no older account comes back', () => {
  const store = createSecureStore(folder)
  store.set('first account')
  system.canEncrypt = false
  store.set('second account')
  // The second token lives in memory only. Its set call also deleted the first account's file,
  // which a later start would otherwise have read.
  expect(store.get()).toBe('second account')
  expect(existsSync(join(folder, 'session.bin'))).toBe(false)
})

test('a sign-out counts although its file is still there', () => {
  const store = createSecureStore(folder)
  store.set(null)
  // This would decrypt to "r" if it were read. The null that set left in memory answers first, so
  // the file is not consulted.
  writeFileSync(join(folder, 'session.bin'), 'sealed:72')
  expect(store.get()).toBeNull()
})

test('a damaged file counts as no sign-in, and the next sign-in replaces it', () => {
  writeFileSync(join(folder, 'session.bin'), 'rubbish')
  const store = createSecureStore(folder)
  // A failed decryption leaves the memory undefined, so the second get reads the file again and
  // warns again, which makes two warnings.
  expect([store.get(), store.get()]).toEqual([null, null])
  expect(console.warn).toHaveBeenCalledTimes(2)
  store.set('refresh')
  expect(createSecureStore(folder).get()).toBe('refresh')
})
