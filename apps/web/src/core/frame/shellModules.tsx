/**
 * Dialogs, panels and background hosts of the signed-in shell that are not needed for its first screen. Each is a row
 * here: a lazy import together with the text namespaces that must be there when it shows.
 */
import { type ComponentType, useEffect } from 'react'
import { usePlatformConfig } from '../server/platformConfig'
import { lazyComponent, sharedModule } from './lazyCode'
import {
  type EventModalRequest,
  reportTargetKey,
  useEventModalStore,
  useReportTargetStore,
  useSearchStore,
} from './shellStores'

// ── The rail ────────────────────────────────────────────────────────────────────────────────────────────────────────

export const railTools = sharedModule(() => import('../../features/communities/rail/railTools'), ['community'])
/**
 * Has an import of its own, so asking for `railTools` does not ask for this module.
 */
export const railDnd = sharedModule(() => import('../../features/communities/rail/RailDndList'), ['community'])

// ── Panels ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export const CommunitySidebar = lazyComponent(
  () => import('../../features/communities/sidebar/CommunitySidebar').then((module) => module.CommunitySidebar),
  ['community', 'voice'],
)

/**
 * `lazyComponent` wants a promise of the component itself, so `then` picks the named export out of
 * the module. The other rows do the same.
 */
export const StaffSidebar = lazyComponent(
  () => import('../../features/staff/StaffSidebar').then((module) => module.StaffSidebar),
  ['staff', 'moderation', 'chat'],
)

export const MemberAside = lazyComponent(
  () => import('../../features/communities/members/MemberAside').then((module) => module.MemberAside),
  ['community'],
)

/**
 * The props are spelled out so that callers must pass `onClose`. A lazy component also calls it
 * when its code cannot be loaded, which lets the owner reset its open state.
 */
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

/**
 * The five dialogs below live in one module. Once it has been imported for one of them, the others
 * resolve from the same module, and each row only picks its own export.
 */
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

export const CustomStatusDialog = lazyComponent(() =>
  import('../../shell/CustomStatusDialog').then((module) => module.CustomStatusDialog),
)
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

/** If salons are switched off, no code of the cinema loads, and the server is not asked. */
function whileCinemaIsOffered<Props extends object>(Entry: ComponentType<Props>) {
  // The hook runs on every render, before the decision, so the order of hooks stays the same when
  // the setting changes. With the feature off, `&&` stops before `Entry` is rendered, and a lazy
  // entry that is not rendered does not start its import. Since the selector reads one flag, the
  // wrapper follows that flag and not the rest of the configuration.
  return (props: Props) => usePlatformConfig(({ features }) => features.cinema) && <Entry {...props} />
}

/**
 * Wrapped once at module level: a wrapper made during a render would be a new component type each
 * time, and React would mount it afresh. The wrapper is a plain function, so the `preload` of the
 * lazy component inside it cannot be reached from here.
 */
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

/**
 * `SearchHost` passes this component's `preload` straight to `useEffect`. React takes whatever an
 * effect returns as its cleanup, so `preload` must not return a promise.
 */
const SearchModal = lazyComponent<{ onClose: () => void }>(
  () => import('../../features/chat/search/SearchModal').then((module) => module.SearchModal),
  ['search', 'chat'],
)

/**
 * Stays mounted while the search is closed, which is what lets the effect fetch the code before
 * the first opening. The effect must therefore stay above the check of `open`. Its empty
 * dependency list ties the fetch to the mounting of the host, not to each opening.
 */
function SearchHost() {
  const { open, setOpen } = useSearchStore()
  // People type on right after the shortcut, so the code is loaded ahead of time.
  useEffect(SearchModal.preload, [])
  // Closing unmounts the dialog, so its local state is gone, while query, scope and tab stay in
  // the store for the next opening. If the code fails to load, `onClose` sets `open` back to
  // false, so opening again is a real change and leads to a new attempt.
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

/**
 * Turns the one request in the store into a mounted form. The key decides when React starts a
 * fresh one: editing event 8 and then event 9 changes the key from 8 to 9, so the first form is
 * thrown away. A request to create uses the id of its community instead.
 */
function EventModalHost() {
  const { modal, close } = useEventModalStore()
  // Another request gets a form of its own, without what was typed into the first.
  const key = modal?.kind === 'edit' ? modal.event.id : modal?.communityId
  // The key is worked out before this check, hence the `?.` above; without a request nothing is
  // rendered.
  return modal && <EventFormModal key={key} request={modal} onClose={close} />
}

const ReportModal = lazyComponent(
  () => import('../../features/moderation/report/ReportModal').then((module) => module.ReportModal),
  ['moderation', 'chat'],
)

/**
 * Mounts the report dialog for the target in the store. The key comes from `reportTargetKey`, so a
 * report on user 3 in community 5 (`u:3:5`) and one on the same user without a community (`u:3:`)
 * do not share what was typed.
 */
function ReportHost() {
  const { target, close } = useReportTargetStore()
  return target && <ReportModal key={reportTargetKey(target)} target={target} onClose={close} />
}

/** Dialogs that can be opened through `shellStores` but belong to a feature. */
export type HostedRequest =
  'profile' | 'user-dialog' | 'report' | 'notification-settings' | 'event-form' | 'group-picker' | 'search'

/**
 * `Host` is rendered without props, so it has to read its request from a store itself. A host
 * without `shows` answers no request.
 */
interface FeatureHost {
  Host: ComponentType
  /** The requests that it answers. */
  shows?: readonly HostedRequest[]
}

/** Mounted on every signed-in page, after the first one is shown. */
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

/** Whether a feature answers the request. Menus and buttons leave out what nothing would answer. */
export function canShow(request: HostedRequest): boolean {
  // Reads the list only: it neither loads code nor checks that a host is mounted. For 'search' the
  // entry of `SearchHost` matches; hosts without `shows` give undefined, which counts as no. A
  // request listed by no host gives false, so a new kind needs an entry in `FEATURE_HOSTS` before
  // its buttons appear.
  return FEATURE_HOSTS.some(({ shows }) => shows?.includes(request))
}
