/**
 * What any screen may ask the signed-in shell to show. Each store holds at most one request, and one host component
 * renders it; opening replaces whatever was open.
 */

import type {
  ChannelType,
  MessageRecord,
  ScheduledEvent,
  Snowflake,
  StoredCommunity,
  User,
} from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../account/accountReset'
import type { NotificationTarget } from '../notifications/mutes'

type RequestStore<Key extends string, Request> = { [K in Key]: Request | null } & {
  open: (request: Request) => void
  close: () => void
}

function requestStore<Key extends string, Request>(key: Key) {
  type State = RequestStore<Key, Request>
  return create<State>()(
    (set) =>
      ({
        [key]: null,
        open: (request) => set({ [key]: request } as Partial<State>),
        close: () => set({ [key]: null } as Partial<State>),
      }) as State,
  )
}

// ── Dialogs and popovers ────────────────────────────────────────────────────────────────────────────────────────────

export type ShellModal =
  | { kind: 'create-community'; start?: string; code?: string }
  | { kind: 'invite'; communityId: Snowflake; channelId?: Snowflake | null }
  | { kind: 'create-channel'; communityId: Snowflake; parentId?: Snowflake | null; type?: ChannelType }
  | { kind: 'create-category' | 'privacy' | 'leave'; communityId: Snowflake }
  /** `unasked` when nobody pressed anything for it. */
  | { kind: 'rules'; communityId: Snowflake; unasked?: boolean }
  | { kind: 'delete-channel'; channelId: Snowflake }
  | { kind: 'nickname' | 'timeout' | 'kick' | 'ban'; communityId: Snowflake; userId: Snowflake }
  | { kind: 'folder-settings'; folderId: Snowflake; focus?: 'name' }
  | { kind: 'recordings'; communityId: Snowflake; channelId?: Snowflake | null; recordingId?: Snowflake | null }

export const useModalStore = requestStore<'modal', ShellModal>('modal')

export function openModal(modal: ShellModal): void {
  useModalStore.getState().open(modal)
}

/** The known data of a reported community or person; the dialog loads the rest if it can. */
export type ReportedCommunity = Pick<StoredCommunity, 'id' | 'name'> &
  Partial<Pick<StoredCommunity, 'iconUrl' | 'iconArt' | 'memberCount'>>
export type ReportedUser = Pick<User, 'id'> & Partial<User>

/** A `communityId` of null says that the report belongs to no community; absent, a message's own counts. */
export type ReportTarget =
  | { kind: 'message'; message: MessageRecord; channelName?: string | null; communityId?: Snowflake | null }
  | { kind: 'community'; community: ReportedCommunity }
  | { kind: 'user'; user: ReportedUser; communityId?: Snowflake | null }

export const useReportTargetStore = requestStore<'target', ReportTarget>('target')

export function openReport(target: ReportTarget): void {
  useReportTargetStore.getState().open(target)
}

/** The community whose moderators a report concerns. */
export function reportCommunityId(target: ReportTarget): Snowflake | null {
  if (target.kind === 'community') return null
  if (target.communityId !== undefined) return target.communityId
  return target.kind === 'message' ? target.message.communityId : null
}

/** The identity of a report request. */
export function reportTargetKey(target: ReportTarget): string {
  switch (target.kind) {
    case 'message':
      return `m:${target.message.id}`
    case 'community':
      return `c:${target.community.id}`
    case 'user':
      return `u:${target.user.id}:${target.communityId ?? ''}`
  }
}

export interface ProfilePopoverTarget {
  userId: Snowflake
  communityId: Snowflake | null
  anchor: Element | null
  /** The place of the anchor when the card opened; list rows may leave the page while it is open. */
  rect: DOMRect | null
  side: 'top' | 'right' | 'bottom' | 'left'
}

export const useProfilePopoverStore = requestStore<'target', ProfilePopoverTarget>('target')

/** Opens a person's card at the anchor, or closes it when it is already open there. */
export function toggleProfilePopover(
  userId: Snowflake,
  anchor: Element | null,
  communityId: Snowflake | null = null,
  side: ProfilePopoverTarget['side'] = 'right',
): void {
  const { target, open, close } = useProfilePopoverStore.getState()
  if (target?.userId === userId && target.anchor === anchor) close()
  else open({ userId, communityId, anchor, rect: anchor?.getBoundingClientRect() ?? null, side })
}

export type UserDialog =
  | { kind: 'block' | 'remove-friend' | 'note'; userId: Snowflake }
  | { kind: 'roles'; userId: Snowflake; communityId: Snowflake }

export const useUserDialogStore = requestStore<'dialog', UserDialog>('dialog')

export function openUserDialog(dialog: UserDialog): void {
  useUserDialogStore.getState().open(dialog)
}

export const useNotificationSettingsTargetStore = requestStore<'target', NotificationTarget>('target')

export function openNotificationSettings(target: NotificationTarget): void {
  useNotificationSettingsTargetStore.getState().open(target)
}

export type EventModalRequest =
  /** With a `channelId`, that channel is chosen first. */
  { kind: 'create'; communityId: Snowflake; channelId?: Snowflake } | { kind: 'edit'; event: ScheduledEvent }

export const useEventModalStore = requestStore<'modal', EventModalRequest>('modal')

export function openEventModal(modal: EventModalRequest): void {
  useEventModalStore.getState().open(modal)
}

export type GroupDmPickerMode = { kind: 'new'; preselect?: Snowflake[] } | { kind: 'add'; channelId: Snowflake }

export const useGroupDmPickerStore = requestStore<'mode', GroupDmPickerMode>('mode')

export function openNewGroupDm(preselect?: Snowflake[]): void {
  useGroupDmPickerStore.getState().open({ kind: 'new', preselect })
}

export function openAddToGroupDm(channelId: Snowflake): void {
  useGroupDmPickerStore.getState().open({ kind: 'add', channelId })
}

// ── Command palette, shortcuts help and search ──────────────────────────────────────────────────────────────────────

interface PaletteState {
  open: boolean
  query: string
  /** Closing forgets the query. */
  setOpen: (open: boolean) => void
  setQuery: (query: string) => void
}

export const usePaletteStore = create<PaletteState>()((set) => ({
  open: false,
  query: '',
  setOpen: (open) => set(open ? { open } : { open, query: '' }),
  setQuery: (query) => set({ query }),
}))

export function openPalette(query = ''): void {
  usePaletteStore.setState({ open: true, query })
}

interface ShortcutsDialogState {
  open: boolean
  setOpen: (open: boolean) => void
}

export const useShortcutsDialogStore = create<ShortcutsDialogState>()((set) => ({
  open: false,
  setOpen: (open) => set({ open }),
}))

export type SearchScope = 'all' | 'community' | 'dms'
export type SearchTab = 'messages' | 'people' | 'communities' | 'channels' | 'files'

interface SearchFields {
  open: boolean
  query: string
  scope: SearchScope
  communityId: Snowflake | null
  tab: SearchTab
}

interface SearchState extends SearchFields {
  setOpen: (open: boolean) => void
  setQuery: (query: string) => void
  setScope: (scope: SearchScope) => void
  setTab: (tab: SearchTab) => void
}

const CLOSED_SEARCH: SearchFields = { open: false, query: '', scope: 'all', communityId: null, tab: 'messages' }

export const useSearchStore = create<SearchState>()((set) => ({
  ...CLOSED_SEARCH,
  setOpen: (open) => set({ open }),
  setQuery: (query) => set({ query }),
  setScope: (scope) => set({ scope }),
  setTab: (tab) => set({ tab }),
}))

export interface SearchOptions {
  /** null searches outside communities; absent, the community of the open page counts. */
  communityId?: Snowflake | null
  scope?: SearchScope
  tab?: SearchTab
  query?: string
}

/** Opens the search for the place where the user is, unless the options say otherwise. */
export function openSearch(options: SearchOptions = {}): void {
  const path = window.location.pathname
  const communityId =
    options.communityId === undefined ? (/^\/c\/(\d{1,20})(?:\/|$)/.exec(path)?.[1] ?? null) : options.communityId
  const placeScope = communityId ? 'community' : path.startsWith('/messages') ? 'dms' : 'all'
  useSearchStore.setState((current) => ({
    open: true,
    communityId,
    scope: options.scope ?? placeScope,
    tab: options.tab ?? (options.query === undefined ? current.tab : 'messages'),
    query: options.query ?? current.query,
  }))
}

// ── Another page, another account ───────────────────────────────────────────────────────────────────────────────────

/** Closes all layers above the page, since they belong to that page. */
export function closeLayers(): void {
  useSearchStore.getState().setOpen(false)
  usePaletteStore.getState().setOpen(false)
  useShortcutsDialogStore.getState().setOpen(false)
  useModalStore.getState().close()
  useReportTargetStore.getState().close()
  useProfilePopoverStore.getState().close()
  useUserDialogStore.getState().close()
  useNotificationSettingsTargetStore.getState().close()
  useEventModalStore.getState().close()
  useGroupDmPickerStore.getState().close()
}

onAccountChange(() => {
  closeLayers()
  useSearchStore.setState(CLOSED_SEARCH)
})
