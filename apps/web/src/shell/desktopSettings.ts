/** The sections that the settings page shows in the desktop application only. */
export const DESKTOP_SETTINGS_SECTIONS = [
  {
    id: 'desktop',
    load: () => import('./desktop/DesktopSection').then((module) => module.DesktopSection),
    namespaces: ['desktop'],
  },
  {
    id: 'updates',
    load: () => import('./desktop/UpdatesSection').then((module) => module.UpdatesSection),
    namespaces: ['desktop'],
  },
] as const
