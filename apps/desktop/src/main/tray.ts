/** The icon in the system's tray: what is unread, and a menu for what one does without opening the window. */
import { join } from 'node:path'
import { Menu, type MenuItemConstructorOptions, type NativeImage, nativeImage, nativeTheme, Tray } from 'electron'
import { IPC } from '../ipc'
import type { DesktopContext } from './context'
import { log } from './log'
import { strings } from './strings'
import { countText, type TrayMenuItem, trayActionFor, trayMenuModel } from './trayMenu'
import type { Updater } from './updater'

/** A mute whose time is over leaves the menu within this time. */
const REFRESH_MS = 60_000

export interface TrayHandle {
  refresh(): void
  destroy(): void
}

function iconFor({ platform, paths }: DesktopContext, unread: boolean): NativeImage {
  // On Windows the taskbar has a colour of its own.
  const isDark =
    platform === 'win32' ? nativeTheme.shouldUseDarkColorsForSystemIntegratedUI : nativeTheme.shouldUseDarkColors
  const colour = isDark ? 'white' : 'ink'
  const extension = platform === 'win32' ? 'ico' : 'png'
  const name = platform === 'darwin' ? 'trayTemplate.png' : `tray-${colour}${unread ? '-unread' : ''}.${extension}`
  const image = nativeImage.createFromPath(join(paths.icons, 'tray', name))
  if (image.isEmpty()) log.warn(`tray icon missing: ${name}`)
  if (platform === 'darwin') image.setTemplateImage(true)
  return image
}

/** Throws where the system has no tray; the host then continues without one. */
export function createTray(ctx: DesktopContext, updater: Updater, quit: () => void): TrayHandle {
  const icon = new Tray(iconFor(ctx, false))
  let shownUnread = false
  let shownMenu = ''

  function click(id: string) {
    // The system has already ticked the item, so the menu has to be built again in any case.
    shownMenu = ''
    if (id === 'quit') return quit()
    if (id === 'installUpdate') return updater.install()
    if (id === 'toggleOverlay') return void ctx.events.emit('overlayToggle')
    const action = trayActionFor(id)
    if (!action) return
    if (action.type === 'checkUpdates') updater.check({ download: true })
    if (action.type === 'checkUpdates' || action.type === 'open') ctx.showMain()
    if (action.type !== 'open') ctx.send(IPC.trayAction, action)
  }

  const toNative = ({ submenu, ...item }: TrayMenuItem): MenuItemConstructorOptions => ({
    ...item,
    ...(submenu ? { submenu: submenu.map(toNative) } : { click: () => click(item.id) }),
  })

  function refreshIcon() {
    if (ctx.platform !== 'darwin' && !icon.isDestroyed()) icon.setImage(iconFor(ctx, shownUnread))
  }

  function refresh() {
    if (icon.isDestroyed()) return
    const { unread } = ctx.tray
    const model = trayMenuModel(ctx.tray, ctx.update, Date.now(), timeFormat(ctx.locale), ctx.overlay)
    // Replacing an open menu closes it, so that happens only when something has changed.
    const menu = JSON.stringify(model)
    if (menu !== shownMenu) icon.setContextMenu(Menu.buildFromTemplate(model.map(toNative)))
    shownMenu = menu

    const texts = strings(ctx.locale)
    icon.setToolTip(unread > 0 ? texts.trayTooltipUnread(countText(unread)) : texts.trayTooltip)
    if (ctx.platform === 'darwin') icon.setTitle(unread > 0 ? ` ${countText(unread)}` : '')
    if (unread > 0 !== shownUnread) {
      shownUnread = unread > 0
      refreshIcon()
    }
  }

  if (ctx.platform !== 'darwin') icon.on('click', ctx.showMain)
  icon.on('double-click', ctx.showMain)
  nativeTheme.on('updated', refreshIcon)
  ctx.events.on('tray', refresh).on('update', refresh).on('overlay', refresh)
  const timer = setInterval(refresh, REFRESH_MS)
  refresh()

  return {
    refresh,
    destroy() {
      clearInterval(timer)
      icon.destroy()
    },
  }
}

const timeFormat = (locale: 'tr' | 'en') => {
  const format = new Intl.DateTimeFormat(locale === 'en' ? 'en-US' : 'tr-TR', { hour: '2-digit', minute: '2-digit' })
  return (time: number) => format.format(time)
}
