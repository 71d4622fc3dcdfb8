/**
 * Dialogs, panels and background hosts of the signed-in shell that are not needed for its first screen. Each is a row
 * here: a lazy import together with the text namespaces that must be there when it shows.
 */
import { useEarlyKeys } from '@kelva/ui'
import { type ComponentType, type ReactNode, useEffect, useState, useSyncExternalStore } from 'react'
import { loadQuietly } from '../routes/staleChunk'
import { usePlatformConfig } from '../server/platformConfig'
import { loaderWithNamespaces } from '../texts/i18n'
import {
  type EventModalRequest,
  reportTargetKey,
  useEventModalStore,
  useReportTargetStore,
  useSearchStore,
} from './shellStores'

const RETRY_MS = 5000

interface LazyCode<Props> {
  loaded: ComponentType<Props> | null
  load: () => Promise<void>
}

type LazyComponent<Props> = ComponentType<Props & { placeholder?: ReactNode }> & {
  /** Starts loading before the component is shown. */
  preload: () => void
}

/**
 * A component whose code and texts load when it is first shown; one with an `open` property, when it first opens. Until
 * then its place holds the `placeholder`, or nothing. When the load fails, a dialog is closed through its `onClose` or
 * `onOpenChange`, so that the next click tries again; everything else is tried again until it comes.
 */
export function lazyComponent<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  namespaces: readonly string[] = [],
): LazyComponent<Props> {
  const loadAll = loaderWithNamespaces(load, namespaces)
  const code: LazyCode<Props> = {
    loaded: null,
    load: async () => {
      code.loaded = await loadAll()
    },
  }
  const show = ({ placeholder = null, ...props }: Props & { placeholder?: ReactNode }) => (
    <Deferred code={code} placeholder={placeholder} componentProps={props as unknown as Props} />
  )
  return Object.assign(show, { preload: () => void code.load().catch(() => {}) })
}

interface DialogProps {
  open?: boolean
  onClose?: () => void
  onOpenChange?: (open: boolean) => void
}

function Deferred<Props extends DialogProps>({
  code,
  placeholder,
  componentProps,
}: {
  code: LazyCode<Props>
  placeholder: ReactNode
  componentProps: Props
}) {
  const [isLoaded, setIsLoaded] = useState(code.loaded !== null)
  const { open = true, onClose, onOpenChange } = componentProps
  const close = () => {
    onClose?.()
    onOpenChange?.(false)
  }
  const isDialog = Boolean(onClose ?? onOpenChange)
  useEarlyKeys(isDialog && open && !isLoaded, close)
  // biome-ignore lint/correctness/useExhaustiveDependencies: one load each time the component appears.
  useEffect(() => {
    if (isLoaded || !open) return
    let isShown = true
    let retry: ReturnType<typeof setTimeout> | undefined
    const load = async (loading: Promise<void>) => {
      try {
        await loading
        if (isShown) setIsLoaded(true)
      } catch {
        if (!isShown) return
        if (isDialog) close()
        else retry = setTimeout(() => void load(loadQuietly(code.load)), RETRY_MS)
      }
    }
    void load(code.load())
    return () => {
      isShown = false
      clearTimeout(retry)
    }
  }, [open])
  const Loaded = code.loaded
  return isLoaded && Loaded ? <Loaded {...componentProps} /> : placeholder
}

export type SharedModule<Module> = ReturnType<typeof sharedModule<Module>>

/** A module that several components use once it is there: loaded once, kept for the page's lifetime. */
export function sharedModule<Module>(load: () => Promise<Module>, namespaces: readonly string[] = []) {
  const loadAll = loaderWithNamespaces(load, namespaces)
  const subscribers = new Set<() => void>()
  let loaded: Module | null = null
  let loading: Promise<Module> | null = null

  const subscribe = (subscriber: () => void) => {
    subscribers.add(subscriber)
    return () => void subscribers.delete(subscriber)
  }

  const loadOnce = () => {
    loading ??= loadAll().then(
      (module) => {
        loaded = module
        for (const subscriber of subscribers) subscriber()
        return module
      },
      (error) => {
        loading = null
        throw error
      },
    )
    return loading
  }

  return {
    /** Rejects when the module cannot be fetched; the next call tries again. */
    load: loadOnce,
    /** The module, or null until somebody has loaded it. */
    useModule: (): Module | null => useSyncExternalStore(subscribe, () => loaded),
    /** A menu action that runs the operation with the module; when the module cannot be fetched, nothing happens. */
    run: (operation: (module: Module) => unknown) => () => void loadOnce().then(operation, () => {}),
  }
}

// ── The rows ────────────────────────────────────────────────────────────────────────────────────────────────────────

export const railTools = sharedModule(() => import('../../features/communities/rail/railTools'), ['community'])
export const railDnd = sharedModule(() => import('../../features/communities/rail/RailDndList'), ['community'])

// ── Panels ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export const CommunitySidebar = lazyComponent(
  () => import('../../features/communities/sidebar/CommunitySidebar').then((module) => module.CommunitySidebar),
  ['community', 'voice'],
)

export const StaffSidebar = lazyComponent(
  () => import('../../features/staff/StaffSidebar').then((module) => module.StaffSidebar),
  ['staff', 'moderation', 'chat'],
)

export const MemberAside = lazyComponent(
  () => import('../../features/communities/members/MemberAside').then((module) => module.MemberAside),
  ['community'],
)

export const NotificationCenter = lazyComponent<{ onClose: () => void }>(() =>
  import('../../features/notifications/NotificationCenter').then((module) => module.NotificationCenter),
)

// ── Dialogs of a community ──────────────────────────────────────────────────────────────────────────────────────────

export const CreateChannelModal = lazyComponent(
  () => import('../../features/communities/channels/CreateChannelModal').then((module) => module.CreateChannelModal),
  ['community'],
)
export const DeleteChannelModal = lazyComponent(
  () => import('../../features/communities/channels/DeleteChannelModal').then((module) => module.DeleteChannelModal),
  ['community'],
)
export const RulesScreeningModal = lazyComponent(
  () => import('../../features/communities/standing/RulesScreeningModal').then((module) => module.RulesScreeningModal),
  ['community', 'chat'],
)
export const CommunityPrivacyModal = lazyComponent(
  () =>
    import('../../features/communities/standing/CommunityPrivacyModal').then((module) => module.CommunityPrivacyModal),
  ['community'],
)

const memberDialogs = () => import('../../features/communities/members/memberDialogs')
export const TimeoutModal = lazyComponent(() => memberDialogs().then((module) => module.TimeoutModal), ['community'])
export const KickModal = lazyComponent(() => memberDialogs().then((module) => module.KickModal), ['community'])
export const BanModal = lazyComponent(() => memberDialogs().then((module) => module.BanModal), ['community'])
export const NicknameModal = lazyComponent(() => memberDialogs().then((module) => module.NicknameModal), ['community'])
export const LeaveModal = lazyComponent(() => memberDialogs().then((module) => module.LeaveModal), ['community'])
export const CreateCommunityWizard = lazyComponent(
  () =>
    import('../../features/communities/create/CreateCommunityWizard').then((module) => module.CreateCommunityWizard),
  ['community', 'profile'],
)
export const FolderSettingsModal = lazyComponent(
  () => import('../../features/communities/rail/FolderSettingsModal').then((module) => module.FolderSettingsModal),
  ['community'],
)
export const InviteModal = lazyComponent(
  () => import('../../features/communities/invite/InviteModal').then((module) => module.InviteModal),
  ['community'],
)

export const RecordingsModal = lazyComponent(
  () => import('../../features/voice/recordings/RecordingsModal').then((module) => module.RecordingsModal),
  ['recordings', 'community'],
)

// ── Pieces that several features show ───────────────────────────────────────────────────────────────────────────────

export const CropDialog = lazyComponent(
  () => import('../../features/profiles/crop/CropDialog').then((module) => module.CropDialog),
  ['profile'],
)
export const EmojiPopover = lazyComponent(
  () => import('../../features/chat/emoji/EmojiPopover').then((module) => module.EmojiPopover),
  ['chat'],
)

export const WalletChip = lazyComponent(
  () => import('../../features/economy/wallet/WalletChip').then((module) => module.WalletChip),
  ['market'],
)

// ── Voice ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export const VoiceHost = lazyComponent(
  () => import('../../features/voice/host/VoiceHost').then((module) => module.VoiceHost),
  ['voice'],
)
export const VoiceConnectedPanel = lazyComponent(
  () => import('../../features/voice/panel/VoiceConnectedPanel').then((module) => module.VoiceConnectedPanel),
  ['voice'],
)
export const ActiveCallBar = lazyComponent(
  () => import('../../features/voice/panel/ActiveCallBar').then((module) => module.ActiveCallBar),
  ['voice'],
)

// ── Cinema ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const cinemaEntry = () => import('../../features/cinema/entry')

/** Without salons nothing of the cinema loads, and nothing is asked. */
function whileCinemaIsOffered<Props extends object>(Entry: ComponentType<Props>) {
  return (props: Props) => usePlatformConfig(({ features }) => features.cinema) && <Entry {...props} />
}

export const CinemaHeaderButton = whileCinemaIsOffered(
  lazyComponent(() => cinemaEntry().then((module) => module.CinemaHeaderButton), ['cinema']),
)
export const CinemaStrip = whileCinemaIsOffered(
  lazyComponent(() => cinemaEntry().then((module) => module.CinemaStrip), ['cinema']),
)
export const WatchedSection = whileCinemaIsOffered(
  lazyComponent(() => cinemaEntry().then((module) => module.WatchedSection), ['cinema']),
)

// ── Background hosts of features ────────────────────────────────────────────────────────────────────────────────────

const BirthDatePromptHost = lazyComponent(() =>
  import('../../auth/BirthDatePromptHost').then((module) => module.BirthDatePromptHost),
)

const SocialHost = lazyComponent(
  () => import('../../features/social/SocialHost').then((module) => module.SocialHost),
  ['social'],
)

const SearchModal = lazyComponent<{ onClose: () => void }>(
  () => import('../../features/chat/search/SearchModal').then((module) => module.SearchModal),
  ['search', 'chat'],
)

function SearchHost() {
  const { open, setOpen } = useSearchStore()
  // Whoever presses the shortcut types on at once.
  useEffect(SearchModal.preload, [])
  return open && <SearchModal onClose={() => setOpen(false)} />
}

const NotificationsHost = lazyComponent(() =>
  import('../../features/notifications/NotificationsHost').then((module) => module.NotificationsHost),
)

const ModerationHost = lazyComponent(
  () => import('../../features/moderation/ModerationHost').then((module) => module.ModerationHost),
  ['moderation'],
)

const WalletUpdateHost = lazyComponent(() =>
  import('../../features/economy/wallet/WalletUpdateHost').then((module) => module.WalletUpdateHost),
)

const ArenaEventsHost = lazyComponent(() =>
  import('../../features/arena/ArenaEventsHost').then((module) => module.ArenaEventsHost),
)

const EventFormModal = lazyComponent<{ request: EventModalRequest; onClose: () => void }>(
  () => import('../../features/events/form/EventFormModal').then((module) => module.EventFormModal),
  ['events', 'community'],
)

function EventModalHost() {
  const { modal, close } = useEventModalStore()
  // Another request gets a form of its own, without what was typed into the first.
  const key = modal?.kind === 'edit' ? modal.event.id : modal?.communityId
  return modal && <EventFormModal key={key} request={modal} onClose={close} />
}

const ReportModal = lazyComponent(
  () => import('../../features/moderation/report/ReportModal').then((module) => module.ReportModal),
  ['moderation', 'chat'],
)

function ReportHost() {
  const { target, close } = useReportTargetStore()
  return target && <ReportModal key={reportTargetKey(target)} target={target} onClose={close} />
}

/** What can be asked for through `shellStores` and only a feature can show. */
export type HostedRequest =
  'profile' | 'user-dialog' | 'report' | 'notification-settings' | 'event-form' | 'group-picker' | 'search'

interface FeatureHost {
  Host: ComponentType
  /** The requests that it answers. */
  shows?: readonly HostedRequest[]
}

/** Mounted on every signed-in page, once the first one stands. */
export const FEATURE_HOSTS: readonly FeatureHost[] = [
  { Host: BirthDatePromptHost },
  { Host: SocialHost, shows: ['profile', 'group-picker', 'user-dialog'] },
  { Host: SearchHost, shows: ['search'] },
  { Host: NotificationsHost, shows: ['notification-settings'] },
  { Host: ModerationHost },
  { Host: WalletUpdateHost },
  { Host: ArenaEventsHost },
  { Host: EventModalHost, shows: ['event-form'] },
  { Host: ReportHost, shows: ['report'] },
]

/** Whether something answers the request. Menus and buttons leave out what would lead nowhere. */
export function canShow(request: HostedRequest): boolean {
  return FEATURE_HOSTS.some(({ shows }) => shows?.includes(request))
}
