import {
  createContext,
  Fragment,
  type ReactElement,
  type ReactNode,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { spokenShortcut } from '../../primaryKey'
import { ActionSheet } from '../ActionSheet/ActionSheet'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import { TopbarSearch } from './TopbarSearch'
import './Topbar.css'

/** What the frame around the pages decides for their top bars. */
export interface TopbarContextValue {
  /** Shown before the title, such as a back or menu button. */
  leading?: ReactNode
  /** Phone layouts. */
  compact?: boolean
}

const NOTHING: TopbarContextValue = {}
const TopbarContext = createContext(NOTHING)

export const TopbarProvider = ({ value, children }: { value: TopbarContextValue; children?: ReactNode }) => (
  <TopbarContext.Provider value={value}>{children}</TopbarContext.Provider>
)

export const useTopbarContext = (): TopbarContextValue => useContext(TopbarContext)

/** The icon of each action that the compact layout folds into its sheet, in the order of the sheet. */
export const TOPBAR_ACTION_ICONS = {
  threads: 'thread',
  notifications: 'bell',
  pinned: 'pin',
  inbox: 'inbox',
  help: 'help',
} as const satisfies Record<string, IconName>

export type TopbarActionId = keyof typeof TOPBAR_ACTION_ICONS | 'members' | 'search'

const FOLDED_ACTIONS = ['threads', 'notifications', 'pinned', 'inbox'] as const
const ACTION_ORDER: readonly TopbarActionId[] = [
  'threads',
  'notifications',
  'pinned',
  'members',
  'search',
  'inbox',
  'help',
]

export interface TopbarProps {
  icon?: IconName
  title: ReactNode
  description?: ReactNode
  /** Replaces every standard action. */
  actions?: ReactNode
  membersOn?: boolean
  onToggleMembers?: (on: boolean) => void
  onThreads?: () => void
  onNotifications?: () => void
  onPinned?: () => void
  onInbox?: () => void
  onHelp?: () => void
  inboxDot?: boolean
  /** The search text, when the caller holds it. */
  search?: string
  onSearchChange?: (text: string) => void
  onSearchSubmit?: (text: string) => void
  searchPlaceholder?: string
  /** Puts something else in a standard control's place, or drops it with null or false. */
  wrapAction?: (id: TopbarActionId, control: ReactElement, compact: boolean) => ReactNode
  /** What the compact layout calls the controls that `wrapAction` has put in a standard one's place. */
  actionLabels?: Partial<Record<TopbarActionId, string>>
  className?: string
}

/** Below this width a title and every action have no room beside each other. */
const ROOM_PX = 600

/** Whether the bar is too narrow for all that it holds, be it by the window, by the panels beside it or by zoom. */
function useIsNarrow() {
  const bar = useRef<HTMLElement>(null)
  const [isNarrow, setIsNarrow] = useState(false)
  useLayoutEffect(() => {
    const measure = () => {
      const width = bar.current?.offsetWidth
      if (width) setIsNarrow(width < ROOM_PX)
    }
    measure()
    if (typeof ResizeObserver === 'undefined') return
    const observer = new ResizeObserver(measure)
    observer.observe(bar.current!)
    return () => observer.disconnect()
  }, [])
  return { bar, isNarrow }
}

/** The header of a page: its title, what it is about, and its actions. */
export function Topbar(props: TopbarProps) {
  const { icon = 'text-channel', title, description, actions, className } = props
  const { leading, compact: isPhone = false } = useTopbarContext()
  const { bar, isNarrow } = useIsNarrow()
  const compact = isPhone || isNarrow
  const inside = useMemo(() => ({ leading, compact }), [leading, compact])
  return (
    <header ref={bar} className={joinClassNames('qv-topbar', compact && 'is-compact', className)}>
      {leading && <div className="qv-topbar-lead">{leading}</div>}
      <div className="qv-topbar-title" role="heading" aria-level={1}>
        <Icon name={icon} size={20} />
        <span className="qv-truncate">{title}</span>
      </div>
      {!compact &&
        (description ? (
          <div className="qv-topbar-desc qv-truncate" title={typeof description === 'string' ? description : undefined}>
            {description}
          </div>
        ) : (
          <div className="qv-topbar-gap" />
        ))}
      <div className="qv-topbar-acts">
        <TopbarProvider value={inside}>{actions ?? <StandardActions {...props} compact={compact} />}</TopbarProvider>
      </div>
    </header>
  )
}

function StandardActions({
  compact,
  wrapAction = (_, control) => control,
  ...props
}: TopbarProps & { compact: boolean }) {
  const text = useUiText()
  const { membersOn = true, inboxDot = false } = props
  const button = (id: keyof typeof TOPBAR_ACTION_ICONS, onClick?: () => void) => (
    <IconButton icon={TOPBAR_ACTION_ICONS[id]} label={text(`nav.topbar.${id}`)} onClick={onClick} />
  )
  const controls: Record<TopbarActionId, () => ReactElement> = {
    threads: () => button('threads', props.onThreads),
    notifications: () => button('notifications', props.onNotifications),
    pinned: () => button('pinned', props.onPinned),
    members: () => (
      <IconButton
        icon="members"
        label={text('nav.topbar.members')}
        active={membersOn}
        onClick={() => props.onToggleMembers?.(!membersOn)}
      />
    ),
    search: () => (
      <TopbarSearch
        label={props.searchPlaceholder ?? text('nav.topbar.search')}
        value={props.search}
        onChange={props.onSearchChange}
        onSubmit={props.onSearchSubmit}
      />
    ),
    inbox: () => (
      <IconButton
        icon="inbox"
        label={text(inboxDot ? 'nav.topbar.inboxUnread' : 'nav.topbar.inbox')}
        dot={inboxDot}
        aria-keyshortcuts={spokenShortcut('I')}
        onClick={props.onInbox}
      />
    ),
    help: () => button('help', props.onHelp),
  }
  const slot = (id: TopbarActionId) => wrapAction(id, controls[id](), compact)
  const place = (id: TopbarActionId) => <Fragment key={id}>{slot(id)}</Fragment>

  if (!compact) return ACTION_ORDER.map(place)
  const folded = FOLDED_ACTIONS.map((id) => ({ id, control: slot(id) })).filter(({ control }) => control)
  return (
    <>
      {place('members')}
      {place('search')}
      {folded.length > 0 && <MoreActions folded={folded} labels={props.actionLabels} />}
    </>
  )
}

interface FoldedAction {
  id: (typeof FOLDED_ACTIONS)[number]
  control: ReactNode
}

/** Presses a control the way a pointer does, since menus open on the press and other controls on the click. */
function press(element: HTMLElement) {
  const init = { bubbles: true, cancelable: true, button: 0, pointerType: 'mouse' }
  element.dispatchEvent(new PointerEvent('pointerdown', init))
  element.dispatchEvent(new PointerEvent('pointerup', init))
  element.click()
}

interface MoreActionsProps {
  folded: readonly FoldedAction[]
  labels: TopbarProps['actionLabels']
}

/** The actions that have no room in the compact layout, listed in a sheet. Choosing one presses its hidden control. */
function MoreActions({ folded, labels }: MoreActionsProps) {
  const text = useUiText()
  const [open, setOpen] = useState(false)
  const overflow = useRef<HTMLDivElement>(null)

  function choose(id: string) {
    const control = overflow.current?.querySelector<HTMLElement>(
      `[data-topbar-action="${id}"] :is(button, [role="button"])`,
    )
    if (control) press(control)
  }

  return (
    <>
      <IconButton
        icon="more"
        label={text('common.more')}
        aria-haspopup="dialog"
        aria-expanded={open}
        onClick={() => setOpen(true)}
      />
      <ActionSheet
        open={open}
        onOpenChange={setOpen}
        label={text('common.more')}
        items={folded.map(({ id }) => ({
          id,
          icon: TOPBAR_ACTION_ICONS[id],
          label: labels?.[id] ?? text(`nav.topbar.${id}`),
          onSelect: () => choose(id),
        }))}
      />
      <div className="qv-topbar-overflow" ref={overflow}>
        {folded.map(({ id, control }) => (
          <div key={id} data-topbar-action={id}>
            {control}
          </div>
        ))}
      </div>
    </>
  )
}
