/**
 * Simulations of the desktop host and the phone shell, to be placed in a page before its own code runs. Each function
 * is sent to the browser as text and must not use anything around it.
 */

export interface StandIn {
  /** What the page has asked of its host, oldest first, such as `['tray.setState', {…}]`. */
  calls: [member: string, ...values: unknown[]][]
  /** Delivers an event to the page, such as `emit('deepLinks.onOpen', '/home')`. */
  emit(event: string, payload?: unknown): void
  /** What the host answers, by member; may be replaced at any time. */
  answers: Record<string, unknown>
}

declare global {
  var hostStandIn: StandIn
}

export interface DesktopStandInOptions {
  platform?: 'win32' | 'darwin' | 'linux'
  answers?: Record<string, unknown>
  /** Links that were opened before the page could follow them. */
  waitingLinks?: string[]
}

export function placeDesktopHost({ platform = 'win32', answers = {}, waitingLinks }: DesktopStandInOptions = {}): void {
  const listeners: Record<string, ((payload: unknown) => void)[]> = {}
  const standIn: StandIn = {
    calls: [],
    emit: (event, payload) => {
      for (const listener of listeners[event] ?? []) listener(payload)
    },
    answers: {
      'window.getState': {
        maximized: false,
        focused: true,
        fullscreen: false,
        canGoBack: false,
        canGoForward: false,
      },
      'window.getSize': 'auto',
      'updates.getState': { phase: 'idle' },
      'activity.current': null,
      'auth.getRefreshToken': null,
      'auth.getDeviceToken': null,
      'screen.getSources': [],
      'settings.get': { prefs: {}, hardwareAccelerationActive: true, openAtLogin: false, store: false },
      'shortcuts.register': {
        pushToTalk: { status: 'unset', mode: 'none' },
        toggleMute: { status: 'unset' },
        toggleDeafen: { status: 'unset' },
        toggleOverlay: { status: 'ok' },
        hookAvailable: true,
      },
      ...answers,
    },
  }
  const group = (name: string, members: { sends?: string[]; asks?: string[]; tells?: string[] }) => {
    const call = (member: string, values: unknown[]) => {
      // As between processes, records are copied on the way.
      standIn.calls.push([`${name}.${member}`, ...structuredClone(values)])
    }
    return Object.fromEntries([
      ...(members.sends ?? []).map((member) => [member, (...values: unknown[]) => call(member, values)]),
      ...(members.asks ?? []).map((member) => [
        member,
        async (...values: unknown[]) => {
          call(member, values)
          const answer = standIn.answers[`${name}.${member}`]
          if (answer instanceof Error) throw answer
          return answer
        },
      ]),
      ...(members.tells ?? []).map((member) => [
        member,
        (listener: (payload: unknown) => void) => {
          const event = `${name}.${member}`
          listeners[event] = [...(listeners[event] ?? []), listener]
          if (event === 'deepLinks.onOpen') setTimeout(() => waitingLinks?.splice(0).forEach(listener))
          return () => {
            listeners[event] = (listeners[event] ?? []).filter((other) => other !== listener)
          }
        },
      ]),
    ])
  }
  const origin = location.origin
  Object.assign(globalThis, {
    hostStandIn: standIn,
    kelvaDesktop: {
      version: '1.2.3',
      platform,
      versions: { electron: '40.0.0', chrome: '140.0', v8: '14.0' },
      config: { apiUrl: origin, gatewayUrl: `${origin.replace('http', 'ws')}/gateway`, siteUrl: origin },
      ...group('host', { sends: ['applySettings'] }),
      window: group('window', {
        sends: ['minimize', 'maximize', 'close', 'goBack', 'goForward'],
        asks: ['getState', 'getSize', 'setSize'],
        tells: ['onState'],
      }),
      updates: group('updates', { sends: ['install'], asks: ['getState', 'check'], tells: ['onState'] }),
      notifications: group('notifications', { sends: ['show', 'setBadge', 'flash'], tells: ['onClick', 'onReply'] }),
      tray: group('tray', { sends: ['setState'], tells: ['onAction'] }),
      deepLinks: group('deepLinks', { tells: ['onOpen'] }),
      shortcuts: group('shortcuts', { asks: ['register'], tells: ['onEvent'] }),
      screen: group('screen', { sends: ['cancel'], asks: ['getSources', 'select'], tells: ['onPickRequest'] }),
      activity: group('activity', { asks: ['current'], tells: ['onGame', 'onIdle'] }),
      settings: group('settings', { sends: ['relaunch', 'openSystem'], asks: ['get'] }),
      overlay: group('overlay', { sends: ['setState', 'resetPosition'], tells: ['onAction'] }),
      auth: group('auth', { asks: ['getRefreshToken', 'setRefreshToken', 'getDeviceToken', 'setDeviceToken'] }),
    },
  })
}

export interface PhoneStandInOptions {
  platform?: 'ios' | 'android'
  features?: string[]
  answers?: Record<string, unknown>
  /** The link that started the app. */
  openedBy?: string
}

export function placePhoneShell({
  platform = 'android',
  features = ['push'],
  answers = {},
  openedBy,
}: PhoneStandInOptions = {}) {
  const listeners: Record<string, ((payload: unknown) => void)[]> = {}
  const standIn: StandIn = {
    calls: [],
    emit: (event, payload) => {
      for (const listener of listeners[event] ?? []) listener(payload)
    },
    answers: { getSecret: { value: null }, pushStatus: { status: 'prompt' }, ...answers },
  }
  Object.assign(globalThis, {
    hostStandIn: standIn,
    kelvaNative: { platform, features },
    Capacitor: {
      nativePromise: async (_plugin: string, method: string, argument: unknown) => {
        standIn.calls.push([method, structuredClone(argument)])
        return standIn.answers[method] ?? {}
      },
      addListener: (_plugin: string, event: string, listener: (payload: unknown) => void) => {
        listeners[event] = [...(listeners[event] ?? []), listener]
        if (event === 'deepLink' && openedBy) setTimeout(() => listener({ url: openedBy }))
        return {
          remove: () => {
            listeners[event] = (listeners[event] ?? []).filter((other) => other !== listener)
          },
        }
      },
    },
  })
}
