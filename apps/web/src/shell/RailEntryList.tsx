import type { Snowflake } from '@kelva/contract/records'
import { ContextMenu, type MenuEntry, RailFolder, RailItem, useUiText } from '@kelva/ui'
import {
  type ComponentPropsWithRef,
  type ComponentType,
  type KeyboardEvent,
  memo,
  type ReactNode,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { setFolderOpen } from '../core/communities/folders'
import { SlotPassThrough } from '../core/frame/shellContent'
import { type RailEntryView, type RailFolderView, type RailRow, railOrder } from './railRows'

/** The place of an entry after a step. */
export interface RailPosition {
  name: string
  /** Counted from 1. */
  position: number
  /** The name of the folder around it. */
  folder: string | null
}

/** The attributes that a drag layer adds to the button of an entry. */
export type RailHandle = Partial<ComponentPropsWithRef<'button'>>

/** Wraps every entry; `id` is the key of its row. */
export type RailSlot = ComponentType<{ id: string; children: (handle: RailHandle) => ReactNode }>

export interface RailListProps {
  entries: readonly RailRow[]
  /** Identifiers of the open folders. */
  open: ReadonlySet<Snowflake>
  onSelectCommunity: (communityId: Snowflake) => void
  communityMenu: (communityId: Snowflake) => readonly MenuEntry[]
  folderMenu: (folderId: Snowflake) => readonly MenuEntry[]
  /** Moves an entry one place; null when it is at the end. Absent on touch-first devices. */
  onStep?: (key: string, direction: -1 | 1) => Promise<RailPosition | null>
}

interface RailEntryListProps extends RailListProps {
  Slot?: RailSlot
  /** The entry that is being dragged. */
  sourceKey?: string | null
  /** The entry that a drop would join. */
  dropKey?: string | null
}

const STEPS: Partial<Record<string, -1 | 1>> = { ArrowUp: -1, ArrowDown: 1 }

/** The communities and folders of the rail. */
export function RailEntryList({ Slot = SlotPassThrough, ...list }: RailEntryListProps) {
  const { entries, open, onStep } = list
  const text = useUiText()
  const [announcement, setAnnouncement] = useState('')
  const shown = useRef(entries)
  const moved = useRef<{ key: string; order: string } | null>(null)

  // A moved entry is drawn at another place, which costs it the focus.
  useLayoutEffect(() => {
    shown.current = entries
    if (!moved.current || moved.current.order === railOrder(entries)) return
    const { key } = moved.current
    moved.current = null
    document.querySelector<HTMLElement>(`[data-rail-key="${CSS.escape(key)}"]`)?.focus()
  }, [entries])

  const step = useCallback(
    async (key: string, direction: -1 | 1) => {
      moved.current = { key, order: railOrder(shown.current) }
      const place = await onStep?.(key, direction).catch(() => null)
      if (!place) {
        moved.current = null
        return
      }
      const { name, position, folder } = place
      setAnnouncement(
        folder
          ? text('nav.rail.movedInFolder', { name, position, folder })
          : text('nav.rail.moved', { name, position }),
      )
    },
    [onStep, text],
  )
  const onEntryStep = onStep && step

  const stateClass = (key: string) =>
    [key === list.sourceKey && 'is-drag-source', key === list.dropKey && 'is-drop-target'].filter(Boolean).join(' ')

  const community = (view: RailEntryView, folderId?: Snowflake) => {
    const key = `c:${view.community.id}`
    return (
      <CommunityEntry
        key={key}
        Slot={Slot}
        entryKey={key}
        view={view}
        folderId={folderId}
        stateClass={stateClass(key)}
        onSelect={list.onSelectCommunity}
        menu={list.communityMenu}
        onStep={onEntryStep}
      />
    )
  }

  return (
    <>
      {entries.map((row) => {
        if (row.kind === 'community') return community(row.view)
        const { key, view } = row
        const isOpen = open.has(view.folder.id)
        return (
          <Slot key={key} id={key}>
            {(handle) => (
              <ContextMenu items={() => list.folderMenu(view.folder.id)} label={view.name}>
                <FolderEntry
                  {...buttonProps(key, handle, stateClass(key), onEntryStep)}
                  data-rail-open={isOpen ? '1' : undefined}
                  view={view}
                  isOpen={isOpen}
                >
                  {view.items.map((item) => community(item, view.folder.id))}
                </FolderEntry>
              </ContextMenu>
            )}
          </Slot>
        )
      })}
      <span className="qv-sr" role="status" aria-live="polite">
        {announcement}
      </span>
    </>
  )
}

type EntryStep = (key: string, direction: -1 | 1) => Promise<void>

/** The attributes of every entry's button, for communities and folders. */
const buttonProps = (key: string, handle: RailHandle, stateClass: string, onStep: EntryStep | undefined) => ({
  ...handle,
  className: [handle.className, stateClass].filter(Boolean).join(' '),
  'data-rail-key': key,
  'aria-keyshortcuts': onStep ? 'Alt+ArrowUp Alt+ArrowDown' : undefined,
  onKeyDown(event: KeyboardEvent<HTMLButtonElement>) {
    const direction = event.altKey && onStep ? STEPS[event.key] : undefined
    if (!direction) return handle.onKeyDown?.(event)
    event.preventDefault()
    event.stopPropagation()
    void onStep?.(key, direction)
  },
})

interface CommunityEntryProps {
  Slot: RailSlot
  entryKey: string
  view: RailEntryView
  folderId: Snowflake | undefined
  stateClass: string
  onSelect: RailListProps['onSelectCommunity']
  menu: RailListProps['communityMenu']
  onStep: EntryStep | undefined
}

/** Rendered only when its own data changes: there may be a hundred of them, and any message may change one. */
const CommunityEntry = memo(function CommunityEntry(props: CommunityEntryProps) {
  const { Slot, entryKey, view, folderId, stateClass, onSelect, menu, onStep } = props
  const { id, name } = view.community
  return (
    <Slot id={entryKey}>
      {(handle) => (
        <ContextMenu items={() => menu(id)} label={name}>
          <RailItem
            {...buttonProps(entryKey, handle, stateClass, onStep)}
            data-rail-folder={folderId}
            community={view.community}
            active={view.active}
            unread={view.unread}
            mentions={view.mentions}
            voice={view.inVoice}
            lastActivity={view.lastActivity}
            onClick={() => onSelect(id)}
          />
        </ContextMenu>
      )}
    </Slot>
  )
})

interface FolderEntryProps extends ComponentPropsWithRef<'button'> {
  view: RailFolderView
  isOpen: boolean
}

/** Passes what menus and drag layers add to the folder's button only, since its communities have their own. */
function FolderEntry({ view, isOpen, children, ref, ...buttonProps }: FolderEntryProps) {
  const { folder, name, items, unread, mentions, inVoice, active } = view
  return (
    <RailFolder
      name={name}
      color={folder.color}
      open={isOpen}
      communities={items.map((item) => item.community)}
      unread={unread}
      mentions={mentions}
      voice={inVoice}
      active={active}
      buttonProps={buttonProps}
      buttonRef={ref}
      onToggle={() => setFolderOpen(folder.id, !isOpen)}
    >
      {children}
    </RailFolder>
  )
}
