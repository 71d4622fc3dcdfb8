/** Everything that the host shows outside its windows: tray, menus, notifications, dialogs. Stored as data only. */
import { EventEmitter } from 'node:events'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type Electron from 'electron'
import { circumstances } from './computer'
import { strict } from './strict'

// ── Pictures ───────────────────────────────────────────────────────────────────────────────────────────────────────

const PNG = Buffer.from([0x89, 0x50, 0x4e, 0x47])
const JPEG = Buffer.from([0xff, 0xd8, 0xff])
const ICO = Buffer.from([0, 0, 1, 0])

/** Recognised by its first bytes, so that invalid data makes an empty picture. */
function picture(bytes: Buffer) {
  // A buffer shorter than a signature yields a shorter slice, which equals nothing, so empty and
  // truncated data count as no picture.
  const isPicture = [PNG, JPEG, ICO].some((head) => bytes.subarray(0, head.length).equals(head))
  const image = {
    isEmpty: () => !isPicture,
    // The bytes are never scaled: the same image comes back, and `getSize` still gives 32 × 32.
    resize: (_size: Electron.ResizeOptions) => image,
    getSize: () => (isPicture ? { width: 32, height: 32 } : { width: 0, height: 0 }),
    toPNG: () => bytes,
    toJPEG: (_quality: number) => bytes,
    toDataURL: () => (isPicture ? `data:image/png;base64,${bytes.toString('base64')}` : 'data:image/png;base64,'),
    setTemplateImage(_isTemplate: boolean) {},
    addRepresentation(_options: Electron.AddRepresentationOptions) {},
  }
  return strict('NativeImage', image)
}
const NOTHING = Buffer.alloc(0)

export const nativeImage = strict('nativeImage', {
  createEmpty: () => picture(NOTHING),
  // A path that does not exist gives an empty picture instead of throwing, so the host finds out
  // through `isEmpty()`.
  createFromPath: (path: string) => picture(existsSync(path) ? readFileSync(path) : NOTHING),
  createFromBuffer: (bytes: Buffer) => picture(bytes),
  // The data is what follows the first comma. An address without a comma gives no bytes and thus
  // an empty picture.
  createFromDataURL: (url: string) => picture(Buffer.from(url.split(',')[1] ?? '', 'base64')),
})

// ── Menus and the tray ─────────────────────────────────────────────────────────────────────────────────────────────

type Item = Electron.MenuItemConstructorOptions

export class Menu {
  static application: Menu | null = null
  static buildFromTemplate = (items: Item[]) => new Menu(items)
  static setApplicationMenu(menu: Menu | null) {
    Menu.application = menu
  }

  constructor(readonly items: Item[] = []) {}
}

export class Tray extends EventEmitter {
  static last?: Tray
  menu?: Menu | null
  tooltip = ''

  constructor(public image: unknown) {
    super()
    // This is the bare object, not the strict one that the caller gets. `isDestroyed` is an arrow
    // function, bound to the same bare object, so its comparison holds; written as a method it
    // would see the strict one and always report a destroyed tray.
    Tray.last = this
    // biome-ignore lint/correctness/noConstructorReturn: unknown members have to fail
    return strict('Tray', this)
  }

  setToolTip(text: string) {
    this.tooltip = text
  }
  /** Beside the icon, on macOS. */
  setTitle(_text: string) {}
  setImage(image: unknown) {
    this.image = image
  }
  setContextMenu(menu: Menu | null) {
    this.menu = menu
  }
  popUpContextMenu() {}
  setIgnoreDoubleClickEvents() {}
  isDestroyed = () => Tray.last !== this
  destroy() {
    Tray.last = undefined
  }
}

/** Presses the item that these labels lead to, as a person would. A disabled item throws. */
export function choose(menu: Menu | null | undefined, labels: string[]) {
  // Each label but the last descends one level. A missing menu or an unknown label on the way
  // leaves an empty list, so the search below fails with an error that names no alternatives. Of
  // items with equal labels, the first one counts.
  let items = menu?.items ?? []
  for (const label of labels.slice(0, -1)) {
    items = (items.find((item) => item.label === label)?.submenu ?? []) as Item[]
  }
  const item = items.find(({ label }) => label === labels.at(-1))
  if (!item) throw new Error(`No "${labels.join(' › ')}" among ${items.map(({ label }) => label).join(', ')}`)
  if (item.enabled === false) throw new Error(`"${item.label}" is disabled`)
  // The check mark changes before the click, so a handler that reads `item.checked` sees the new
  // state.
  if (item.type === 'checkbox') item.checked = !item.checked
  item.click?.(item as unknown as Electron.MenuItem, undefined, {} as Electron.KeyboardEvent)
}

export interface ItemSummary {
  label: string
  enabled: boolean
  checked: boolean
  items: ItemSummary[]
}

/**
 * Fills in the defaults that a template may leave out, so `{ label: 'A' }` becomes an enabled,
 * unchecked item with no items below it. Separators and hidden items are dropped. The recursion
 * ends where there is no submenu.
 */
export const summarise = (items: readonly Item[] = []): ItemSummary[] =>
  items
    .filter(({ type, visible }) => type !== 'separator' && visible !== false)
    .map(({ label = '', enabled = true, checked = false, submenu }) => ({
      label,
      enabled,
      checked,
      items: summarise((submenu ?? []) as Item[]),
    }))

// ── Notifications, dialogs, links ──────────────────────────────────────────────────────────────────────────────────

export class Notification extends EventEmitter {
  /**
   * The notifications shown and not yet closed. Both `show` and `close` run on the strict object,
   * so the one added is also the one deleted.
   */
  static readonly shown = new Set<Notification>()
  static isSupported = () => true

  constructor(readonly options: Electron.NotificationConstructorOptions) {
    super()
    // biome-ignore lint/correctness/noConstructorReturn: unknown members have to fail
    return strict('Notification', this)
  }

  show() {
    Notification.shown.add(this)
    this.emit('show')
  }
  close() {
    // `delete` tells whether it was on show, so closing twice, or before showing, emits nothing.
    if (Notification.shown.delete(this)) this.emit('close', {})
  }
}

export const dialogs: Electron.MessageBoxOptions[] = []

export const dialog = strict('dialog', {
  async showMessageBox(...args: [Electron.MessageBoxOptions] | [unknown, Electron.MessageBoxOptions]) {
    // The parent window is optional and comes first, so the options are the last argument in both
    // forms.
    dialogs.push(args.at(-1) as Electron.MessageBoxOptions)
    // Answers at once with the button set in `circumstances`, which is read at each call. A test
    // therefore has to choose the button before the host opens the dialog.
    return { response: circumstances.dialogButton, checkboxChecked: false }
  },
})

export const opened: string[] = []

export const shell = strict('shell', {
  async openExternal(address: string) {
    // The address is only noted; nothing opens.
    opened.push(address)
  },
})

// ── Screens and windows to share ───────────────────────────────────────────────────────────────────────────────────

const capturable = [
  { id: 'screen:0:0', name: 'Ekran 1' },
  { id: 'window:7:0', name: 'Notlar' },
]

const view = readFileSync(join(import.meta.dirname, '../resources/generated/icon-256.png'))

export const desktopCapturer = strict('desktopCapturer', {
  // The kind is the part of the id before the first colon: `window:7:0` is returned only if
  // `types` includes `window`.
  getSources: async ({ types }: Electron.SourcesOptions) =>
    capturable
      .filter(({ id }) => types.includes(id.split(':')[0] as 'screen' | 'window'))
      .map((source) => ({ ...source, display_id: '', thumbnail: picture(view), appIcon: null })),
})

export const systemPreferences = strict('systemPreferences', {
  askForMediaAccess: async (_kind: string) => true,
})
