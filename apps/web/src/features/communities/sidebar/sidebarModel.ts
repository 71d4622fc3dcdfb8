/** What the channel list shows, in which order, and what the server has to change when an entry moves. */

import type { Channel, Snowflake } from '@kelva/contract/records'
import { type ChannelTree, selectChannelTree } from '../../../core/realtime/channels'
import type { GatewayState } from '../../../core/realtime/store'

/** The container of the channels without a category; every other container has its category's id. */
export const ROOT = 'root'

export interface SidebarModel {
  categories: readonly Snowflake[]
  /** Channel ids by container, `root` first, then the categories in their order. */
  containers: ReadonlyMap<string, readonly Snowflake[]>
}

export interface ChannelPlace {
  id: Snowflake
  position: number
  /** Absent for categories. */
  parentId?: Snowflake | null
}

/** The channels of the tree without those that the user has hidden. The open one stays in its place. */
export function buildSidebarModel(
  tree: ChannelTree,
  hidden: ReadonlySet<Snowflake>,
  selected: Snowflake | null,
): SidebarModel {
  const shown = (channels: readonly Channel[]) =>
    channels.flatMap(({ id }) => (hidden.has(id) && id !== selected ? [] : id))
  return {
    categories: tree.categories.map(({ category }) => category.id),
    containers: new Map([
      [ROOT, shown(tree.loose)],
      ...tree.categories.map(({ category, channels }) => [category.id, shown(channels)] as const),
    ]),
  }
}

const sameIds = (a: readonly Snowflake[], b: readonly Snowflake[] | undefined) =>
  a.length === b?.length && a.every((id, index) => id === b[index])

function isSameModel(a: SidebarModel, b: SidebarModel): boolean {
  if (!sameIds(a.categories, b.categories)) return false
  for (const [key, ids] of a.containers) if (!sameIds(ids, b.containers.get(key))) return false
  return true
}

/** A selector for store hooks. It returns the same model until the order changes, whatever else happens to channels. */
export function sidebarModelSelector(
  communityId: Snowflake,
  hidden: ReadonlySet<Snowflake>,
  selected: Snowflake | null,
): (state: GatewayState) => SidebarModel {
  let known: { tree: ChannelTree; model: SidebarModel } | null = null
  return (state) => {
    const tree = selectChannelTree(state, communityId)
    if (known?.tree === tree) return known.model
    const next = buildSidebarModel(tree, hidden, selected)
    known = { tree, model: known && isSameModel(known.model, next) ? known.model : next }
    return known.model
  }
}

// ── Moving ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export type DragKind = 'channel' | 'category'

/** What is under the dragged entry. */
export interface DropPlace {
  id: string
  type: DragKind | typeof ROOT
}

export function findContainer({ containers }: SidebarModel, id: string): string | null {
  if (id === ROOT || containers.has(id)) return id
  for (const [key, ids] of containers) if (ids.includes(id)) return key
  return null
}

function withContainers(model: SidebarModel, changed: readonly (readonly [string, Snowflake[]])[]): SidebarModel {
  const changes = new Map(changed)
  const containers = [...model.containers].map(([key, ids]) => [key, changes.get(key) ?? ids] as const)
  return { ...model, containers: new Map(containers) }
}

function moved(ids: readonly Snowflake[], from: number, to: number): Snowflake[] {
  const rest = ids.toSpliced(from, 1)
  return rest.toSpliced(to, 0, ids[from]!)
}

/** Moves a channel into the container that it is dragged over. Within its own container nothing moves yet. */
export function dragChannelOver(model: SidebarModel, channelId: Snowflake, over: DropPlace): SidebarModel {
  const from = findContainer(model, channelId)
  const to = over.type === 'channel' ? findContainer(model, over.id) : over.id
  const source = from === null ? undefined : model.containers.get(from)
  const target = to === null ? undefined : model.containers.get(to)
  if (!source || !target || from === to) return model
  const index = over.type === 'channel' ? Math.max(0, target.indexOf(over.id)) : target.length
  return withContainers(model, [
    [from!, source.filter((id) => id !== channelId)],
    [to!, target.toSpliced(index, 0, channelId)],
  ])
}

/** Moves the dragged entry to the place of the one it was dropped on, or a channel into the group. */
export function dropOn(model: SidebarModel, kind: DragKind, id: Snowflake, over: DropPlace): SidebarModel {
  if (kind === 'category') {
    const from = model.categories.indexOf(id)
    const to = model.categories.indexOf(over.id)
    return from < 0 || to < 0 || from === to ? model : { ...model, categories: moved(model.categories, from, to) }
  }
  const movedIn = dragChannelOver(model, id, over)
  if (movedIn !== model) return movedIn
  const container = findContainer(model, id)
  const ids = container === null ? undefined : model.containers.get(container)
  if (!ids || over.type !== 'channel') return model
  const from = ids.indexOf(id)
  const to = ids.indexOf(over.id)
  return to < 0 || from === to ? model : withContainers(model, [[container!, moved(ids, from, to)]])
}

/**
 * The places that differ from the stored ones. `tree` contains every channel, also those that the list hides: they keep
 * their places, and the others are arranged around them.
 */
export function sidebarChanges(model: SidebarModel, tree: ChannelTree): ChannelPlace[] {
  const stored = new Map([
    [ROOT, tree.loose],
    ...tree.categories.map(({ category, channels }) => [category.id, channels] as const),
  ])
  const records = new Map(tree.categories.map(({ category }) => [category.id, category]))
  for (const channel of [...stored.values()].flat()) records.set(channel.id, channel)
  const shown = new Set([...model.containers.values()].flat())

  const changes: ChannelPlace[] = model.categories.flatMap((id, position) => {
    const category = records.get(id)
    return category && category.position !== position ? { id, position } : []
  })
  for (const [key, visible] of model.containers) {
    const next = visible.values()
    const order = (stored.get(key) ?? []).flatMap(({ id }) => (shown.has(id) ? (next.next().value ?? []) : id))
    order.push(...next)
    const parentId = key === ROOT ? null : key
    order.forEach((id, position) => {
      const channel = records.get(id)
      if (channel && (channel.position !== position || (channel.parentId ?? null) !== parentId)) {
        changes.push({ id, position, parentId })
      }
    })
  }
  return changes
}
