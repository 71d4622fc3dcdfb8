/** The computer's devices and their state: displays, power, theme, keys, its key store. Tests set them. */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import type Electron from 'electron'
import { circumstances, systemFile } from './computer'
import { isReady } from './runtime'
import { strict } from './strict'

/**
 * Displays stand in one row, as y is 0 for each. The work area loses 40 pixels of the height at
 * its lower end, so a 1080 high display leaves 1040 for windows.
 */
const display = (id: number, x: number, width: number, height: number): Electron.Display =>
  ({
    id,
    bounds: { x, y: 0, width, height },
    workArea: { x, y: 0, width, height: height - 40 },
    scaleFactor: 1,
  }) as Electron.Display

/**
 * The left and top edges belong to a display, the right and bottom ones do not. So x = 1920 lies
 * on the second display alone, and no point lies on two neighbours.
 */
const holds = ({ bounds }: Electron.Display, x: number, y: number) =>
  x >= bounds.x && x < bounds.x + bounds.width && y >= bounds.y && y < bounds.y + bounds.height

class Screen extends EventEmitter {
  private displays = [display(1, 0, 1920, 1080), display(2, 1920, 1280, 1024)]

  getAllDisplays = () => this.displays
  getPrimaryDisplay = () => this.displays[0]!
  /**
   * The centre of the rectangle decides, not the larger overlap: with x = 1800 and width 400 the
   * centre is at 2000, on the second display. A centre outside every display falls back to the
   * primary one.
   */
  getDisplayMatching = ({ x, y, width, height }: Electron.Rectangle) =>
    this.displays.find((one) => holds(one, x + width / 2, y + height / 2)) ?? this.getPrimaryDisplay()

  /** Disconnects the second screen. */
  unplug() {
    // Shortens the list in place before the event goes out, so a listener that asks for the
    // displays finds just the primary one.
    const [gone] = this.displays.splice(1)
    this.emit('display-removed', {}, gone)
  }
}
export const screen = strict('screen', new Screen())
/**
 * Both are arrow functions in fields, so they keep their instance when taken off it like this. As
 * ordinary methods they would lose `this`.
 */
export const displays = { primary: screen.getPrimaryDisplay, matching: screen.getDisplayMatching }

class PowerMonitor extends EventEmitter {
  getSystemIdleTime = () => circumstances.idleSeconds
}
export const powerMonitor = strict('powerMonitor', new PowerMonitor())

class NativeTheme extends EventEmitter {
  get shouldUseDarkColors() {
    return circumstances.darkTheme
  }
}
export const nativeTheme = strict('nativeTheme', new NativeTheme())

const MODIFIERS = /^(Command|Cmd|Control|Ctrl|CommandOrControl|CmdOrCtrl|Alt|Option|AltGr|Shift|Super|Meta)$/
const KEYS =
  /^([A-Z0-9]|F([1-9]|1\d|2[0-4])|[)!@#$%^&*(:;+=<,_\->.?/~`{\][|\\}"]|Plus|Space|Tab|Capslock|Numlock|Scrolllock|Backspace|Delete|Insert|Return|Enter|Up|Down|Left|Right|Home|End|PageUp|PageDown|Escape|Esc|VolumeUp|VolumeDown|VolumeMute|MediaNextTrack|MediaPreviousTrack|MediaStop|MediaPlayPause|PrintScreen|num(\d|dec|add|sub|mult|div))$/

/**
 * The key is the combination exactly as written: "Ctrl+K" and "Control+K" are two entries.
 */
const grabbed = new Map<string, () => void>()
/** Combinations that another program holds. */
export const takenElsewhere = new Set<string>()

export const globalShortcut = strict('globalShortcut', {
  register(accelerator: string, callback: () => void) {
    if (!isReady()) throw new Error('globalShortcut cannot be used before the app is ready')
    // The last part must be a key and all parts before it modifiers; "K" alone passes too. The
    // plus key has to be written "Plus", because "Ctrl++" splits into an empty last part, which is
    // refused.
    const parts = accelerator.split('+')
    const key = parts.pop() ?? ''
    if (!KEYS.test(key) || !parts.every((part) => MODIFIERS.test(part))) {
      throw new TypeError(`Error processing argument at index 0, conversion failure from ${accelerator}`)
    }
    // A combination that is taken is an ordinary outcome and gives false, while a malformed one
    // throws above.
    if (grabbed.has(accelerator) || takenElsewhere.has(accelerator)) return false
    grabbed.set(accelerator, callback)
    return true
  },
  unregister: (accelerator: string) => void grabbed.delete(accelerator),
  unregisterAll: () => grabbed.clear(),
  isRegistered: (accelerator: string) => grabbed.has(accelerator),
})
/** False when nobody has grabbed the combination. */
export function pressShortcut(accelerator: string): boolean {
  grabbed.get(accelerator)?.()
  return grabbed.has(accelerator)
}

const KEY_REPEAT_MS = 50

/** The native module that sees the system's keys. The real one would end a process without a display. */
class InputHook extends EventEmitter {
  /**
   * Gates the events, not the timer: a key that is held before start() is heard from its next
   * repeat on.
   */
  private running = false
  private repeating?: NodeJS.Timeout

  start() {
    this.running = true
  }
  stop() {
    this.running = false
  }

  /** A held key repeats itself, as on every keyboard. */
  hold(keycode: number) {
    // Ends the repetition of the key before. Otherwise its timer handle would be overwritten and
    // nothing could stop it any more.
    this.lift()
    this.tell('keydown', keycode)
    this.repeating = setInterval(() => this.tell('keydown', keycode), KEY_REPEAT_MS)
  }
  release(keycode: number) {
    // The timer must end first, or another keydown could follow the keyup.
    this.lift()
    this.tell('keyup', keycode)
  }
  /** The key stops repeating without an event that tells of it, as on the lock screen. */
  lift() {
    clearInterval(this.repeating)
  }

  private tell(event: 'keydown' | 'keyup', keycode: number) {
    if (this.running) this.emit(event, { keycode, ctrlKey: false, altKey: false, shiftKey: false, metaKey: false })
  }
}
export const uIOhook = strict('uIOhook', new InputHook())

/**
 * These two lengths define the layout of the encrypted bytes: 0 to 11 the initialisation vector,
 * 12 to 27 the tag, the ciphertext from 28 on. A text of 5 bytes becomes 33.
 */
const IV_BYTES = 12
const TAG_BYTES = 16

function systemKey(): Buffer {
  const file = systemFile('key')
  // Made at first use and then kept in the file, so that a later process with the same folder can
  // still decrypt. AES-256 needs exactly 32 bytes.
  if (!existsSync(file)) writeFileSync(file, randomBytes(32))
  return readFileSync(file)
}

export const safeStorage = strict('safeStorage', {
  isEncryptionAvailable: () => isReady() && circumstances.keyStore,
  encryptString(text: string) {
    if (!safeStorage.isEncryptionAvailable()) throw new Error('Error while encrypting the text provided')
    // GCM must not use a vector twice with the same key, so each text gets a new one, and equal
    // texts give different bytes.
    const iv = randomBytes(IV_BYTES)
    const cipher = createCipheriv('aes-256-gcm', systemKey(), iv)
    const encrypted = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
    return Buffer.concat([iv, cipher.getAuthTag(), encrypted])
  },
  decryptString(bytes: Buffer) {
    if (!safeStorage.isEncryptionAvailable()) throw new Error('Error while decrypting the ciphertext provided')
    const decipher = createDecipheriv('aes-256-gcm', systemKey(), bytes.subarray(0, IV_BYTES))
    // The tag has to be set before final(), which throws if the bytes were changed or belong to
    // another key.
    decipher.setAuthTag(bytes.subarray(IV_BYTES, IV_BYTES + TAG_BYTES))
    return decipher.update(bytes.subarray(IV_BYTES + TAG_BYTES), undefined, 'utf8') + decipher.final('utf8')
  },
})
