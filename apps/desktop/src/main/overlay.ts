/**
 * The voice panel: a small window above everything else, there while one is in a voice room and the main window is out of
 * the way. It never takes the keyboard from the game in front.
 */
import { join } from 'node:path'
import type { OverlayState } from '@kelva/shared/desktopBridge'
import { app, BrowserWindow, type IpcMainEvent, ipcMain, screen } from 'electron'
import { type Channel, IPC } from '../ipc'
import { APP_ORIGIN, DESKTOP_PREFIX } from './appProtocol'
import type { DesktopContext } from './context'
import { debouncedWriter, readJson } from './files'
import { log } from './log'
import {
  clampOverlayHeight,
  OVERLAY_WIDTH,
  overlayPosition,
  sanitizeOverlayState,
  shouldShowOverlay,
} from './overlayState'
import { isFrom, isolatedPage, SMALL_PAGES } from './pages'
import { workAreas } from './window'

const OVERLAY_URL = `${APP_ORIGIN}${DESKTOP_PREFIX}overlay.html`
/** Until the page has measured itself. */
const FIRST_HEIGHT = 120

export interface VoiceOverlay {
  /** Follows the main window: the panel shows while that one does not, and ends with it. */
  attach(main: BrowserWindow): void
  dispose(): void
}

export function createVoiceOverlay(ctx: DesktopContext): VoiceOverlay {
  const path = join(ctx.paths.userData, 'voice-overlay.json')
  const writer = debouncedWriter<object>(path)
  let saved = readJson(path)
  /** The place that the host itself has set. Only other places, chosen by the person, are saved. */
  let placed = { x: 0, y: 0 }
  let state: OverlayState | null = null
  let hidden = false
  let window: BrowserWindow | null = null
  let pageReady = false
  let height = FIRST_HEIGHT

  function isWanted(): boolean {
    const main = ctx.main?.isDestroyed() === false ? ctx.main : null
    return shouldShowOverlay(ctx.prefs, {
      inVoice: state !== null,
      hidden,
      main: {
        exists: main !== null,
        visible: main?.isVisible() === true,
        minimized: main?.isMinimized() === true,
        focused: main?.isFocused() === true,
      },
    })
  }

  /** Hidden, it stays loaded for a quick return. */
  function update() {
    if (!isWanted()) {
      if (state === null || !ctx.prefs.voiceOverlay) end()
      else if (window?.isVisible()) window.hide()
      return
    }
    window ??= open()
    window.setOpacity(ctx.prefs.voiceOverlayOpacity / 100)
    if (!pageReady) return
    const view = { state, speakingOnly: ctx.prefs.voiceOverlaySpeakingOnly }
    window.webContents.send(IPC.overlayView, view)
    if (!window.isVisible()) window.showInactive()
  }

  function end() {
    const panel = window
    window = null
    panel?.destroy()
  }

  function open(): BrowserWindow {
    placed = overlayPosition(saved, workAreas(), height)
    const panel = new BrowserWindow({
      ...placed,
      width: OVERLAY_WIDTH,
      height,
      title: app.getName(),
      show: false,
      frame: false,
      transparent: true,
      backgroundColor: '#00000000',
      hasShadow: false,
      resizable: false,
      minimizable: false,
      maximizable: false,
      fullscreenable: false,
      skipTaskbar: true,
      alwaysOnTop: true,
      focusable: false,
      // On macOS only a panel floats above another program in full screen.
      ...(ctx.platform === 'darwin' && { type: 'panel' }),
      webPreferences: {
        ...isolatedPage(ctx, ctx.paths.overlayBridge),
        partition: SMALL_PAGES,
        spellcheck: false,
        backgroundThrottling: false,
      },
    })
    panel.setAlwaysOnTop(true, 'screen-saver')
    if (ctx.platform === 'darwin') {
      // Without the last option the whole program would leave the dock, and its minimised window with it.
      panel.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true })
    }
    panel.on('move', () => {
      const { x, y } = panel.getBounds()
      if (x === placed.x && y === placed.y) return
      placed = { x, y }
      saved = placed
      writer.write(placed)
    })
    panel.on('closed', () => {
      if (window === panel) window = null
    })
    panel.webContents.on('render-process-gone', (_event, { reason }) =>
      log.warn(`the voice panel's page died: ${reason}`),
    )
    pageReady = false
    panel.loadURL(OVERLAY_URL).catch((error) => log.warn('the voice panel did not load', error))
    return panel
  }

  function announce() {
    const active = state !== null
    if (active === ctx.overlay.active && hidden === ctx.overlay.hidden) return
    ctx.overlay = { active, hidden }
    ctx.events.emit('overlay', ctx.overlay)
  }

  function setState(payload: unknown) {
    state = sanitizeOverlayState(payload)
    if (state === null) hidden = false
    announce()
    update()
  }

  function toggle() {
    if (state === null) return
    hidden = !hidden
    announce()
    update()
  }

  function resetPosition() {
    saved = null
    writer.write({})
    placed = overlayPosition(saved, workAreas(), height)
    window?.setBounds({ ...placed, width: OVERLAY_WIDTH, height })
  }

  function runCommand(payload: unknown) {
    const type = (payload as { type?: unknown } | null)?.type
    switch (type) {
      case 'ready':
        pageReady = true
        return update()
      case 'open':
        return ctx.showMain()
      case 'hide':
        return toggle()
      case 'toggleMute':
      case 'toggleDeafen':
      case 'leave':
        ctx.send(IPC.overlayAction, { type })
    }
  }

  function resize(wanted: unknown) {
    const next = clampOverlayHeight(wanted)
    if (!window || next === height) return
    height = next
    window.setBounds({ ...window.getBounds(), width: OVERLAY_WIDTH, height })
  }

  const stops: (() => void)[] = []
  function hear(channel: Channel, sender: () => BrowserWindow | null, act: (payload: unknown) => void) {
    const receive = (event: IpcMainEvent, payload: unknown) => {
      if (isFrom(ctx, sender(), event)) act(payload)
    }
    ipcMain.on(channel, receive)
    stops.push(() => ipcMain.off(channel, receive))
  }
  hear(IPC.overlayState, () => ctx.main, setState)
  hear(IPC.overlayResetPosition, () => ctx.main, resetPosition)
  hear(IPC.overlayCommand, () => window, runCommand)
  hear(IPC.overlayResize, () => window, resize)
  ctx.events.on('prefs', update).on('overlayToggle', toggle)
  screen.on('display-removed', update)

  return {
    attach(main) {
      main
        .on('minimize', update)
        .on('restore', update)
        .on('hide', update)
        .on('show', update)
        .on('focus', update)
        .on('blur', update)
        // Without the main window the panel would show a room that nobody is in, and keep the program alive.
        .on('closed', () => setState(null))
      main.webContents.on('render-process-gone', () => setState(null))
    },
    dispose() {
      for (const stop of stops) stop()
      ctx.events.off('prefs', update).off('overlayToggle', toggle)
      screen.off('display-removed', update)
      writer.flush()
      end()
    },
  }
}
