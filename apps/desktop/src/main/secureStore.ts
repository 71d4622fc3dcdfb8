/** The long-lived sign-in tokens, encrypted by the system. They are never stored in the clear. */
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { safeStorage } from 'electron'
import { replaceFile } from './files'
import { log } from './log'

export interface StoredToken {
  get(): string | null
  /** Null or an empty text removes it. */
  set(token: string | null): void
}

export interface SecureStore extends StoredToken {
  /** Marks this computer as one that the account knows; it outlives the sign-in. */
  device: StoredToken
}

function canEncrypt(): boolean {
  try {
    return safeStorage.isEncryptionAvailable()
  } catch {
    return false
  }
}

function encryptedFile(path: string): StoredToken {
  /** Undefined until the file was read or a token was set. Null means that there is none, whatever the file says. */
  let memory: string | null | undefined

  return {
    get() {
      if (memory !== undefined) return memory
      if (!canEncrypt() || !existsSync(path)) return null
      try {
        memory = safeStorage.decryptString(readFileSync(path))
        return memory
      } catch (error) {
        log.warn('stored session could not be decrypted', error)
        return null
      }
    },
    set(token) {
      memory = token || null
      try {
        if (memory && canEncrypt()) replaceFile(path, safeStorage.encryptString(memory))
        // Also if the new token cannot be encrypted, since the old one could be another account's.
        else rmSync(path, { force: true })
      } catch (error) {
        log.warn('session could not be stored', error)
      }
    },
  }
}

export const createSecureStore = (userData: string): SecureStore => ({
  ...encryptedFile(join(userData, 'session.bin')),
  device: encryptedFile(join(userData, 'device.bin')),
})
