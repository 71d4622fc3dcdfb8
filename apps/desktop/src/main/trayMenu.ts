/** The entries of the tray's menu and their actions, as plain records. */
import type { TrayAction, UpdateState } from '@kelva/shared/desktopBridge'
import type { DesktopContext, TrayState } from './context'
import { STATUSES } from './payloads'
import { type Strings, strings } from './strings'

/** How long notifications can be muted; null until it is taken back. */
const MUTE_OPTIONS = [
  { id: 'mute:15', minutes: 15, label: 'mute15' },
  { id: 'mute:60', minutes: 60, label: 'mute60' },
  { id: 'mute:480', minutes: 480, label: 'mute480' },
  { id: 'mute:1440', minutes: 1440, label: 'mute1440' },
  { id: 'mute:forever', minutes: null, label: 'muteForever' },
] as const

/**
 * The keys have to cover every entry of STATUSES, because personItems looks up a label for each of
 * them.
 */
const STATUS_LABELS = {
  online: 'statusOnline',
  idle: 'statusIdle',
  dnd: 'statusDnd',
  invisible: 'statusInvisible',
} as const

/**
 * Stands in notificationsMutedUntil for a mute without end. It has to be compared by itself, since
 * -1 > now would count it as over.
 */
const UNTIL_TAKEN_BACK = -1
const MAX_COUNT = 99

/**
 * The tray copies these fields into its native item and hands the id back on a click. An item with
 * a submenu gets no click handler of its own.
 */
export interface TrayMenuItem {
  id: string
  label?: string
  /** A plain item without one. */
  type?: 'separator' | 'submenu' | 'radio' | 'checkbox'
  checked?: boolean
  enabled?: boolean
  submenu?: TrayMenuItem[]
}

/**
 * Keeps the text short beside the icon: 99 stays "99", and 100 becomes "99+".
 */
export const countText = (count: number) => (count > MAX_COUNT ? `${MAX_COUNT}+` : String(count))

/** Whether the person has muted notifications on this computer. */
export const isMuted = ({ notificationsMutedUntil: until }: TrayState, now: number): boolean =>
  until !== null && (until === UNTIL_TAKEN_BACK || until > now)

const separator = (id: string): TrayMenuItem => ({ id, type: 'separator' })

/**
 * Reads no clock and keeps no state: equal arguments give an equal model. The tray relies on this
 * when it compares the model's JSON with the last one, to avoid replacing an open menu.
 */
export function trayMenuModel(
  state: TrayState,
  update: UpdateState,
  now: number,
  formatTime: (time: number) => string,
  overlay: DesktopContext['overlay'] = { active: false, hidden: false },
): TrayMenuItem[] {
  const texts = strings(state.locale)
  // One place serves both update items: a downloaded update offers its installation, and any other
  // phase offers a check, greyed out when canCheck says no.
  return [
    { id: 'open', label: texts.open },
    separator('sep1'),
    ...(state.signedIn
      ? personItems(state, overlay, texts, now, formatTime)
      : [{ id: 'signedOut', label: texts.signedOut, enabled: false }]),
    separator('sep2'),
    update.phase === 'downloaded'
      ? { id: 'installUpdate', label: texts.restartToUpdate }
      : { id: 'checkUpdates', label: texts.checkUpdates, enabled: canCheck(update) },
    separator('sep3'),
    { id: 'quit', label: texts.quit },
  ]
}

/** A Store installation has no updates of its own, but the page then links to the Store. */
const canCheck = (update: UpdateState) =>
  update.phase === 'disabled' ? update.reason === 'store' : !['checking', 'downloading'].includes(update.phase)

/**
 * Builds the part for a signed-in person; trayMenuModel puts a single disabled line in its place
 * otherwise.
 */
function personItems(
  state: TrayState,
  overlay: DesktopContext['overlay'],
  texts: Strings,
  now: number,
  formatTime: (time: number) => string,
): TrayMenuItem[] {
  const labelOf = (status: string) => texts[STATUS_LABELS[status as keyof typeof STATUS_LABELS]]
  // The label names what a click will do, not the present state, so a hidden panel reads as
  // "show".
  const panel = { id: 'toggleOverlay', label: overlay.hidden ? texts.overlayShow : texts.overlayHide }
  // The cast of notificationsMutedUntil to a number holds because isMuted has ruled out null just
  // before.
  return [
    {
      id: 'status',
      label: `${texts.status}: ${labelOf(state.status)}`,
      type: 'submenu',
      submenu: STATUSES.map((status) => ({
        id: `status:${status}`,
        label: labelOf(status),
        type: 'radio',
        checked: status === state.status,
      })),
    },
    { id: 'toggleMute', label: texts.muteMic, type: 'checkbox', checked: state.micOff || state.deafened },
    { id: 'toggleDeafen', label: texts.deafen, type: 'checkbox', checked: state.deafened },
    ...(overlay.active ? [panel] : []),
    {
      id: 'notifications',
      label: texts.muteNotifications,
      type: 'submenu',
      submenu: [
        ...(isMuted(state, now) ? muteItems(state.notificationsMutedUntil as number, texts, formatTime) : []),
        ...MUTE_OPTIONS.map(({ id, label }) => ({ id, label: texts[label] })),
      ],
    },
  ]
}

/**
 * The mark for an endless mute is tested first, as -1 is no time to format. The hint line is
 * disabled because it only informs.
 */
const muteItems = (until: number, texts: Strings, formatTime: (time: number) => string): TrayMenuItem[] => [
  {
    id: 'mute:hint',
    label: until === UNTIL_TAKEN_BACK ? texts.mutedForever : texts.mutedUntil(formatTime(until)),
    enabled: false,
  },
  { id: 'mute:0', label: texts.unmuteNotifications },
  separator('sepm'),
]

/** The page's action for an item; null for items that the host handles, or nobody. */
export function trayActionFor(id: string): TrayAction | null {
  // These ids are also the names of their actions, so renaming one here changes what the page
  // receives.
  switch (id) {
    case 'open':
    case 'toggleMute':
    case 'toggleDeafen':
    case 'checkUpdates':
      return { type: id }
    // Unmuting is not among MUTE_OPTIONS, so the search below would not find it.
    case 'mute:0':
      return { type: 'muteNotifications', minutes: 0 }
  }
  // Comparing with whole known ids, instead of cutting off the prefix, turns "status:offline" into
  // null.
  const status = STATUSES.find((known) => id === `status:${known}`)
  if (status) return { type: 'status', status }
  const mute = MUTE_OPTIONS.find((option) => option.id === id)
  // Tests the option and not its minutes, since null minutes are a valid choice: "mute:forever".
  return mute ? { type: 'muteNotifications', minutes: mute.minutes } : null
}
