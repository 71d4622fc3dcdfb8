/** Joins the page to the desktop host that shows it. Loaded in the host's main window only. */

import type { DesktopBridge, DetectedGame } from '@kelva/shared/desktopBridge'
import { useSessionStore } from '../core/account/session'
import { onEvents } from '../core/gateway/gateway'
import { desktopBridge } from '../core/host/config'
import { setNotificationBackend } from '../core/notifications/systemNotifications'
import { useGatewayStore } from '../core/realtime/store'
import { isInAppPath } from '../core/routes/inAppPath'
import { ensureNamespaces, i18n } from '../core/texts/i18n'
import { setScreenSharePicker } from '../core/voice/screenShare'
import { useVoiceSelfStore } from '../core/voice/self'
import { useVoiceSessionStore } from '../core/voice/session'
import { useDesktopGame, useDesktopUpdate, useDesktopWindow, useScreenPicker } from './desktop/hostState'
import { expireNotificationMute, useNotificationMute } from './desktop/notificationMute'
import { desktopNotifyBackend, openClickedNotification, sendNotificationReply } from './desktop/notifications'
import { startOverlayFeed } from './desktop/overlay'
import { syncDesktopPrefs } from './desktop/prefs'
import { forgetDesktopPresence, sendDesktopPresence, setDesktopIdle, showsActivity } from './desktop/presence'
import { cancelScreenPicker } from './desktop/screenSources'
import { registerShortcuts, runShortcut } from './desktop/shortcuts'
import { runTrayAction, syncTray } from './desktop/tray'
import { type AppRouter, openOnceSettled } from './openOnceSettled'
import { openOwnPagesWith } from './parts/linkGuard'

/**
 * At 30,000 ms, the timer calls expireNotificationMute twice a minute, so a mute that this timer
 * ends can last up to half a minute too long.
 */
const MUTE_CHECK_MS = 30_000

/**
 * Set by the first call that finds a host, and never reset. The listeners and the interval started
 * below are never stopped, so a second run would register them twice.
 */
let isInstalled = false

/** Runs once in a page; everything that it starts lasts as long as the page. */
export function installDesktop(router: AppRouter): void {
  // Without a bridge the call leaves before the flag is set and before anything is registered, so
  // a plain browser page stays untouched.
  if (!desktopBridge || isInstalled) return
  isInstalled = true
  document.documentElement.dataset.desktop = desktopBridge.platform
  void ensureNamespaces(['desktop'])
  // Deep links, links to the application's own pages and tray actions share this one function for
  // opening a path.
  const open = openOnceSettled(router)

  setNotificationBackend(desktopNotifyBackend)
  desktopBridge.notifications.onReply((reply) => void sendNotificationReply(reply))
  desktopBridge.notifications.onClick(openClickedNotification)
  desktopBridge.deepLinks.onOpen((path) => {
    // The path comes from outside the page, so it reaches the router only after this check; others
    // are dropped silently.
    if (isInAppPath(path)) open(path)
  })
  openOwnPagesWith(open)
  mirrorHost(desktopBridge)
  desktopBridge.shortcuts.onEvent(runShortcut)
  desktopBridge.tray.onAction((action) => runTrayAction(action, open))
  startOverlayFeed()
  connectScreenPicker(desktopBridge)
  reportActivity(desktopBridge)
  followAccount()

  useVoiceSelfStore.subscribe(syncTray)
  useNotificationMute.subscribe(syncTray)
  i18n.on('languageChanged', syncTray)
  setInterval(expireNotificationMute, MUTE_CHECK_MS)
  // The subscriptions above report changes only, so the tray needs this call to get its first
  // state.
  syncTray()
}

/**
 * Takes the rejection of a first-state request, which would otherwise be an unhandled one. The
 * store then keeps its value until the host sends an event.
 */
const ignore = () => {}

function mirrorHost(host: DesktopBridge): void {
  // The type is read off the host's own listener, with null added for an answer that holds no
  // state; null leaves the store as it is.
  const showWindow = (state: Parameters<Parameters<typeof host.window.onState>[0]>[0] | null) => {
    if (state) useDesktopWindow.setState(state)
  }
  host.window.getState().then(showWindow, ignore)
  host.window.onState(showWindow)
  host.updates.getState().then((state) => useDesktopUpdate.setState({ state }), ignore)
  host.updates.onState((state) => useDesktopUpdate.setState({ state }))
}

function connectScreenPicker(host: DesktopBridge): void {
  // Both ways into the picker fill the same store. A share begun in the page brings its options, a
  // request from the host has none and is marked with fromRequest.
  setScreenSharePicker((opts) => useScreenPicker.setState({ open: true, opts, fromRequest: false }))
  host.screen.onPickRequest(() => useScreenPicker.setState({ open: true, opts: {}, fromRequest: true }))
}

function reportActivity(host: DesktopBridge): void {
  // The game is stored before presence is sent, because the call itself passes no game.
  const showGame = (game: DetectedGame | null) => {
    useDesktopGame.setState({ game })
    sendDesktopPresence()
  }
  host.activity.current().then(showGame, ignore)
  host.activity.onGame(showGame)
  host.activity.onIdle(setDesktopIdle)
  useVoiceSessionStore.subscribe((state, previous) => {
    // The voice store also reports other changes; only the start or end of sharing is worth a new
    // presence.
    if (state.sharing !== previous.sharing) sendDesktopPresence()
  })
}

/** Shortcuts, preferences and presence come from the account that is signed in. */
function followAccount(): void {
  // Reads the settings at each call, so a later READY or RESUMED works with the current ones and
  // not with those of the installation.
  const introduce = () => {
    const { settings } = useGatewayStore.getState()
    sendDesktopPresence(true)
    void registerShortcuts(settings)
    syncDesktopPrefs(settings?.desktop)
  }
  // With a stored session, the account may be there before this code.
  if (useGatewayStore.getState().ready) introduce()
  onEvents({ READY: introduce, RESUMED: introduce })
  useGatewayStore.subscribe(({ settings }, { settings: previous }) => {
    // Compares by reference: the same settings object means that another part of the gateway store
    // changed. Missing settings are skipped here, as signing out is handled below.
    if (!settings || settings === previous) return
    void registerShortcuts(settings)
    syncDesktopPrefs(settings.desktop)
    // Presence is sent again only when the answer of showsActivity flips, not for each edited
    // setting.
    if (showsActivity(settings) !== showsActivity(previous)) sendDesktopPresence()
  })
  useVoiceSessionStore.subscribe(({ grants }, { grants: previous }) => {
    // Rooms may forbid voice activity.
    if (grants?.voiceActivity !== previous?.voiceActivity) void registerShortcuts(useGatewayStore.getState().settings)
  })
  useSessionStore.subscribe((state, previous) => {
    // Passes only when the session's status or the user's own status differs; a change to another
    // field of the user ends here.
    if (state.status === previous.status && state.me?.status === previous.me?.status) return
    syncTray()
    // What follows is for leaving 'authenticated' only. A step between two other states, or one
    // into 'authenticated', has updated the tray and stops here.
    if (previous.status !== 'authenticated' || state.status === 'authenticated') return
    forgetDesktopPresence()
    cancelScreenPicker()
    // With null in place of settings, no binding of the account that has left is passed on.
    void registerShortcuts(null, true)
  })
}
