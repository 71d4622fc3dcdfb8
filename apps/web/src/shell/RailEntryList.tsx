import { ContextMenu, type MenuEntry, RailFolder, RailItem, useUiText } from '@kelva/ui'
import {
  type ComponentPropsWithRef,
  type ComponentType,
  type KeyboardEvent,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { setFolderOpen } from '../core/folders'
import type { Snowflake } from '../core/records'
import { SlotPassThrough } from '../core/shellContent'
import { type RailEntryView, type RailFolderView, type RailRow, railOrder } from './railRows'

/** Where an entry stands after a step. */
export interface RailPosition {
  name: string
  /** Counted from 1. */
  position: number
  /** The name of the folder around it. */
  folder: string | null
}

/** What a drag layer adds to the button of an entry. */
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
  /** Moves an entry one place; null when it stands at the end. Absent on touch-first devices. */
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
  const moved = useRef<{ key: string; order: string } | null>(null)

  // A moved entry is drawn at another place, which costs it the focus.
  useLayoutEffect(() => {
    if (!moved.current || moved.current.order === railOrder(entries)) return
    const { key } = moved.current
    moved.current = null
    document.querySelector<HTMLElement>(`[data-rail-key="${CSS.escape(key)}"]`)?.focus()
  }, [entries])

  async function step(key: string, direction: -1 | 1) {
    moved.current = { key, order: railOrder(entries) }
    const place = await onStep?.(key, direction).catch(() => null)
    if (!place) {
      moved.current = null
      return
    }
    const { name, position, folder } = place
    setAnnouncement(
      folder ? text('nav.rail.movedInFolder', { name, position, folder }) : text('nav.rail.moved', { name, position }),
    )
  }

  /** What every entry's button carries, whether it is a community or a folder. */
  const buttonProps = (key: string, handle: RailHandle) => ({
    ...handle,
    'data-rail-key': key,
    'aria-keyshortcuts': onStep ? 'Alt+ArrowUp Alt+ArrowDown' : undefined,
    onKeyDown(event: KeyboardEvent<HTMLButtonElement>) {
      const direction = event.altKey && onStep ? STEPS[event.key] : undefined
      if (!direction) return handle.onKeyDown?.(event)
      event.preventDefault()
      event.stopPropagation()
      void step(key, direction)
    },
  })

  const community = (view: RailEntryView, folderId?: Snowflake) => {
    const { id, name } = view.community
    const key = `c:${id}`
    return (
      <Slot key={key} id={key}>
        {(handle) => (
          <ContextMenu items={() => list.communityMenu(id)} label={name}>
            <RailItem
              {...buttonProps(key, handle)}
              data-rail-folder={folderId}
              className={stateClasses(key, handle)}
              community={view.community}
              active={view.active}
              unread={view.unread}
              mentions={view.mentions}
              voice={view.inVoice}
              lastActivity={view.lastActivity}
              onClick={() => list.onSelectCommunity(id)}
            />
          </ContextMenu>
        )}
      </Slot>
    )
  }

  const stateClasses = (key: string, { className }: RailHandle) =>
    [className, key === list.sourceKey && 'is-drag-source', key === list.dropKey && 'is-drop-target']
      .filter(Boolean)
      .join(' ')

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
                  {...buttonProps(key, handle)}
                  data-rail-open={isOpen ? '1' : undefined}
                  className={stateClasses(key, handle)}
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

interface FolderEntryProps extends ComponentPropsWithRef<'button'> {
  view: RailFolderView
  isOpen: boolean
}

/** Hands what menus and drag layers add to the folder's button alone: its communities have their own. */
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
