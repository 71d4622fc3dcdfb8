/*
 * Shows a community's channels: first those without a category, then each category with its rows.
 * The model comes from the gateway store and depends on the hidden channels and the selected one.
 * `Entries` draws it through a set of slot components, which are plain until the sorting code is
 * there for people who may sort; after that the sortable wrapper passes in its own model and
 * slots. Collapsed categories are kept in the UI preferences, and one context menu serves the
 * whole tree by remembering which entry was pressed last.
 */
import type { Snowflake } from '@kelva/contract/records'
import { CategoryHeader, ContextMenu, NearRows, useCoarsePointer } from '@kelva/ui'
import { type ReactNode, type Ref, type SyntheticEvent, useCallback, useMemo, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { useChannelFollows } from '../../../core/communities/communities'
import { sharedModule } from '../../../core/frame/lazyCode'
import { openModal } from '../../../core/frame/shellStores'
import { loadUiPrefs, saveUiPrefs } from '../../../core/frame/uiPrefs'
import { selectHasChannelPermission, useHasCommunityPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useDragLayer } from '../../../shell/useDragLayer'
import { SidebarChannel } from './SidebarChannel'
import { type DragKind, ROOT, type SidebarModel, sidebarModelSelector } from './sidebarModel'
import type { CategorySlotProps, EntrySlotProps } from './sortableSlots'
import { type SidebarTarget, useSidebarMenu } from './useSidebarMenu'

/** Enough rows for the highest window. */
const OPENING_ROWS = 60
/**
 * One shared array, since a new empty one at each render would rebuild the set and the selector
 * that depend on it.
 */
const NOTHING_HIDDEN: readonly Snowflake[] = []
const DND_HELP_ID = 'csb-dnd-help'
/** Most people may not sort channels, and nobody needs it at once. */
const sortableSlots = sharedModule(() => import('./sortableSlots'))

/** The channel that a page of the community belongs to; its other pages belong to none. */
export function selectedChannel(path: string, communityId: Snowflake): Snowflake | null {
  // The path starts with a slash, so the first part is empty. `/c/5/7` and `/c/5/channels/7` both
  // give 7, while `/c/5/channels` and `/c/5/settings` give null.
  const [, area, id, section, entry] = path.split('/')
  if (area !== 'c' || id !== communityId || !section || section === 'settings') return null
  return (section === 'channels' ? entry : section) || null
}

/** The community's channels, in order and in their categories. */
export function ChannelTree({ communityId }: { communityId: Snowflake }) {
  const { t } = useI18nNamespace('community')
  const { pathname } = useLocation()
  const selected = selectedChannel(pathname, communityId)
  const isTouchFirst = useCoarsePointer()
  // Sorting needs the permission and a device that is not mainly used by touch.
  const canSort = useHasCommunityPermission(communityId, 'MANAGE_CHANNELS') && !isTouchFirst
  const sorting = useDragLayer(sortableSlots, canSort, '.csb-tree:is(:active, :has(:focus-visible))')

  const hiddenIds = useChannelFollows(communityId).data?.hiddenChannelIds ?? NOTHING_HIDDEN
  const hidden = useMemo(() => new Set(hiddenIds), [hiddenIds])
  const model = useGatewayStore(
    useMemo(() => sidebarModelSelector(communityId, hidden, selected), [communityId, hidden, selected]),
  )
  const [collapsed, toggle] = useCollapsedCategories()
  const parts = { selected, collapsed, toggle, isTouchFirst }

  // A ref, because a press should not render the tree again; the menu reads it when its items are
  // asked for.
  const target = useRef<SidebarTarget>({ channelId: null, userId: null })
  const menu = useSidebarMenu(communityId)
  // This runs before the entries' own handlers: when the menu opens, the pointer may be elsewhere.
  function rememberTarget(event: SyntheticEvent) {
    const element = event.target as Element
    // Category headers carry the same attribute, so this can also be the id of a category. In a
    // row of a voice user both ids are set.
    const channelId = element.closest<HTMLElement>('[data-channel-id]')?.dataset.channelId ?? null
    target.current = { channelId, userId: element.closest<HTMLElement>('.qv-vuser')?.dataset.userId ?? null }
    // There is no menu for the space between the entries.
    if (channelId) return
    // Stopped in the capture phase, the event reaches neither the entries nor the handlers that
    // wait for it to bubble up. The browser's own menu has to be prevented separately.
    event.stopPropagation()
    if (event.type === 'contextmenu') event.preventDefault()
  }

  return (
    <ContextMenu items={() => menu(target.current)} label={t('sidebar.navLabel')}>
      <div
        className="csb-tree"
        aria-describedby={sorting ? DND_HELP_ID : undefined}
        onPointerDownCapture={rememberTarget}
        onContextMenuCapture={rememberTarget}
      >
        {sorting ? (
          <sorting.SortableSidebar communityId={communityId} model={model}>
            {(shown, dragged) => <Entries {...parts} model={shown} dragged={dragged} slots={sorting.SORTABLE} />}
          </sorting.SortableSidebar>
        ) : (
          <Entries {...parts} model={model} dragged={null} slots={PLAIN} />
        )}
        {sorting && (
          <p id={DND_HELP_ID} hidden>
            {t('sidebar.dnd.instructions')}
          </p>
        )}
      </div>
    </ContextMenu>
  )
}

/** Collapsed categories of all communities, stored on this device. */
function useCollapsedCategories(): [ReadonlySet<Snowflake>, (id: Snowflake, isCollapsed: boolean) => void] {
  const [collapsed, setCollapsed] = useState<ReadonlySet<Snowflake>>(() => new Set(loadUiPrefs().collapsedCategories))
  const toggle = useCallback((id: Snowflake, isCollapsed: boolean) => {
    // Another tab may have collapsed others meanwhile.
    const next = new Set(loadUiPrefs().collapsedCategories)
    if (isCollapsed) next.add(id)
    else next.delete(id)
    saveUiPrefs({ collapsedCategories: [...next] })
    // The merged set is shown too, so this tab takes over the changes of others: with 1 shown
    // here, 1 and 2 stored, and 3 collapsed now, the result is 1, 2 and 3.
    setCollapsed(next)
  }, [])
  return [collapsed, toggle]
}

// ── Entries ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** The components for the parts of the list: plain ones, or ones that can be dragged. */
export interface Slots {
  Root: (props: { children: ReactNode }) => ReactNode
  /**
   * `id` and `items` tell a sortable list what it holds; the plain one ignores them.
   */
  List: (props: { id: string; items: readonly Snowflake[]; children: ReactNode }) => ReactNode
  /**
   * The children are a function. It receives the activator, which becomes the ref of the channel's
   * link, or undefined in the plain list.
   */
  Channel: (props: EntrySlotProps) => ReactNode
  /**
   * The children draw the header, again from an activator, and `rows` holds the channels below it.
   */
  Category: (props: CategorySlotProps) => ReactNode
}

/**
 * Defined once outside the components: slots made during a render would be new component types
 * each time, and React would mount all rows again.
 */
const PLAIN: Slots = {
  Root: ({ children }) => <div className="csb-root">{children}</div>,
  List: ({ children }) => children,
  Channel: ({ id, children }) => (
    <div className="csb-item" data-channel-id={id}>
      {children(undefined)}
    </div>
  ),
  // The id sits on the header alone, so a press between the rows does not count as one on the
  // category.
  Category: ({ id, children, rows }) => (
    <div className="csb-cat">
      <div data-channel-id={id}>{children(undefined)}</div>
      {rows}
    </div>
  ),
}

interface EntriesProps {
  model: SidebarModel
  selected: Snowflake | null
  collapsed: ReadonlySet<Snowflake>
  toggle: (id: Snowflake, isCollapsed: boolean) => void
  isTouchFirst: boolean
  /**
   * What is being dragged at the moment; while it is a category, all categories shrink to their
   * headers.
   */
  dragged: DragKind | null
  slots: Slots
}

function Entries({ model, dragged, slots, ...parts }: EntriesProps) {
  const { Root, List } = slots
  const loose = model.containers.get(ROOT) ?? []
  // The opening rows are one budget for the whole tree, spent from top to bottom. With 10 loose
  // channels 50 remain; a category of 30 gets 50, the next one 20, and if that has 40 channels,
  // those after it get 0.
  let opening = OPENING_ROWS - loose.length
  return (
    <>
      <Root>
        <List id={ROOT} items={loose}>
          <NearRows
            items={loose}
            itemKey={String}
            opening={OPENING_ROWS}
            renderItem={(id) => <ChannelEntry key={id} id={id} slots={slots} {...parts} />}
          />
        </List>
      </Root>
      <List id="categories" items={model.categories}>
        {model.categories.map((id) => {
          const channelIds = model.containers.get(id) ?? []
          const entry = (
            <CategoryEntry
              key={id}
              id={id}
              channelIds={channelIds}
              opening={Math.max(0, opening)}
              isHeaderOnly={dragged === 'category'}
              slots={slots}
              {...parts}
            />
          )
          // Subtracted after the entry is made, so that a category gets what those above it have
          // left. Collapsed ones use up nothing.
          if (!parts.collapsed.has(id)) opening -= channelIds.length
          return entry
        })}
      </List>
    </>
  )
}

type EntryProps = Pick<EntriesProps, 'selected' | 'collapsed' | 'toggle' | 'isTouchFirst' | 'slots'> & { id: Snowflake }

function ChannelEntry({ id, selected, isTouchFirst, slots, disabled }: EntryProps & { disabled?: boolean }) {
  return (
    <slots.Channel id={id} disabled={disabled}>
      {(activator) => (
        <SidebarChannel
          channelId={id}
          active={id === selected}
          canDrag={!isTouchFirst}
          linkRef={activator as Ref<HTMLAnchorElement>}
        />
      )}
    </slots.Channel>
  )
}

function CategoryEntry({
  id,
  channelIds,
  opening,
  isHeaderOnly,
  ...parts
}: EntryProps & { channelIds: readonly Snowflake[]; opening: number; isHeaderOnly: boolean }) {
  const { selected, collapsed, toggle, slots } = parts
  // Categories are stored among the channels, under their own ids.
  const category = useGatewayStore((state) => state.channels[id])
  const canAdd = useGatewayStore((state) => selectHasChannelPermission(state, id, 'MANAGE_CHANNELS'))
  const isCollapsed = collapsed.has(id)
  const visible = useGatewayStore(
    useMemo(() => visibleChannels(channelIds, selected, isCollapsed), [channelIds, selected, isCollapsed]),
  )
  // Renders nothing if the store has no record of the category. The hooks stand above this return,
  // since React needs the same ones at every render.
  if (!category) return null
  const groupId = `csb-cat-${id}`
  const communityId = category.communityId!

  // While a category is dragged, `rows` is false. When collapsed, the list gets no items and the
  // rows that remain are marked as disabled, although they can still be opened.
  return (
    <slots.Category
      id={id}
      rows={
        !isHeaderOnly && (
          <div id={groupId} role="group" aria-label={category.name}>
            <slots.List id={id} items={isCollapsed ? NOTHING_HIDDEN : channelIds}>
              <NearRows
                items={visible}
                itemKey={String}
                opening={opening}
                renderItem={(channelId) => (
                  <ChannelEntry key={channelId} {...parts} id={channelId} disabled={isCollapsed} />
                )}
              />
            </slots.List>
          </div>
        )
      }
    >
      {(activator) => (
        <CategoryHeader
          label={category.name}
          collapsed={isCollapsed}
          controls={groupId}
          toggleRef={activator as Ref<HTMLButtonElement>}
          onToggle={(next) => toggle(id, next)}
          onAdd={canAdd ? () => openModal({ kind: 'create-channel', communityId, parentId: id }) : undefined}
        />
      )}
    </slots.Category>
  )
}

/** A collapsed category still shows the open channel and those with mentions of the user. */
function visibleChannels(channelIds: readonly Snowflake[], selected: Snowflake | null, isCollapsed: boolean) {
  if (!isCollapsed) return () => channelIds
  // Kept between the calls of one selector, and started afresh when the channels, the selection or
  // the collapsed state change.
  let visible: readonly Snowflake[] = []
  return ({ readStates }: { readStates: Record<Snowflake, { mentionCount: number }> }) => {
    const next = channelIds.filter((id) => id === selected || (readStates[id]?.mentionCount ?? 0) > 0)
    // Filtering makes a new array each time, which would look like a change to the store hook.
    // With channels 4, 5 and 6, 5 open and 2 mentions in 6, the result is 5 and 6; a third mention
    // returns the same array.
    if (next.length !== visible.length || next.some((id, index) => id !== visible[index])) visible = next
    return visible
  }
}
