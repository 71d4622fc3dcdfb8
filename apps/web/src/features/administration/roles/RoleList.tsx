import {
  type Announcements,
  closestCenter,
  DndContext,
  type DragEndEvent,
  KeyboardSensor,
  PointerSensor,
  type UniqueIdentifier,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import {
  SortableContext,
  sortableKeyboardCoordinates,
  useSortable,
  verticalListSortingStrategy,
} from '@dnd-kit/sortable'
import type { RoleListEntry } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Icon, joinClassNames, Tooltip, useToast } from '@kelva/ui'
import { memo, useEffect, useMemo, useRef } from 'react'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { holdEscape, releaseEscape } from '../../../shell/parts/unsaved'
import { shiftBy } from '../../../shell/parts/zoomOf'
import { dropRole, type RoleMove, type RoleOrder } from './roleOrder'
import './roles.css'

// Constants: with new options at every rendering, a change of one role would render all of them.
const BY_POINTER = { activationConstraint: { distance: 4 } }
const BY_KEYBOARD = { coordinateGetter: sortableKeyboardCoordinates }

interface RoleListProps {
  roles: readonly RoleListEntry[]
  order: RoleOrder
  selectedId?: Snowflake
  onSelect: (id: Snowflake) => void
  /** Whether the user outranks a role. */
  isMovable: (role: RoleListEntry) => boolean
  onMove: (move: RoleMove) => void
}

/**
 * All roles, sorted by dragging; @everyone is separate. There may be hundreds, so typing beside the list must not
 * render it again.
 */
export const RoleList = memo(function RoleList({
  roles,
  order,
  selectedId,
  onSelect,
  isMovable,
  onMove,
}: RoleListProps) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const byId = useMemo(() => new Map(roles.map((role) => [role.id, role])), [roles])
  const everyone = roles.find(({ isEveryone }) => isEveryone)
  const sensors = useSensors(useSensor(PointerSensor, BY_POINTER), useSensor(KeyboardSensor, BY_KEYBOARD))
  useEffect(() => releaseEscape, [])

  const announcements = useMemo<Announcements>(() => {
    const name = (item: { id: UniqueIdentifier }) => byId.get(String(item.id))?.name ?? ''
    const position = (item: { id: UniqueIdentifier }) => order.indexOf(String(item.id)) + 1
    return {
      onDragStart: ({ active }) => t('roles.dnd.start', { name: name(active) }),
      onDragOver: ({ active, over }) =>
        over
          ? t('roles.dnd.over', { name: name(active), position: position(over), total: order.length })
          : t('roles.dnd.outside', { name: name(active) }),
      onDragEnd: ({ active, over }) =>
        over
          ? t('roles.dnd.end', { name: name(active), position: position(over) })
          : t('roles.dnd.cancel', { name: name(active) }),
      onDragCancel: ({ active }) => t('roles.dnd.cancel', { name: name(active) }),
    }
  }, [t, byId, order])

  function drop({ active, over }: DragEndEvent) {
    releaseEscape()
    if (!over) return
    const place = order.findIndex((id) => isMovable(byId.get(id)!))
    const move = dropRole(order, place < 0 ? order.length : place, String(active.id), String(over.id))
    if (move === 'refused') toast({ id: 'cs-role-order', tone: 'warning', title: t('roles.cantMoveAbove') })
    else if (move) onMove(move)
  }

  return (
    <div ref={useChosenRole(byId, selectedId)} className="role-lists">
      <DndContext
        sensors={sensors}
        collisionDetection={closestCenter}
        accessibility={{ announcements, screenReaderInstructions: { draggable: t('roles.dnd.instructions') } }}
        onDragStart={holdEscape}
        onDragEnd={drop}
        onDragCancel={releaseEscape}
      >
        <SortableContext items={order as Snowflake[]} strategy={verticalListSortingStrategy}>
          <ul aria-label={t('roles.listLabel')} className="role-list">
            {order.map((id) => {
              const role = byId.get(id)!
              return (
                <RoleListItem
                  key={id}
                  role={role}
                  active={id === selectedId}
                  movable={isMovable(role)}
                  onSelect={onSelect}
                />
              )
            })}
          </ul>
        </SortableContext>
      </DndContext>
      {everyone && (
        <ul aria-label={t('roles.everyoneLabel')} className="role-list role-list--pinned">
          <li className="role-item">
            <span className="role-mark">
              <Icon name="members" size={14} />
            </span>
            <RoleButton role={everyone} active={everyone.id === selectedId} onSelect={onSelect} />
          </li>
        </ul>
      )}
    </div>
  )
})

/** Keeps the chosen role in sight, and the focus in the list when the role that was being edited is gone. */
function useChosenRole(roles: ReadonlyMap<Snowflake, RoleListEntry>, selectedId?: Snowflake) {
  const lists = useRef<HTMLDivElement>(null)
  const lastId = useRef(selectedId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another choice counts.
  useEffect(() => {
    const row = lists.current?.querySelector<HTMLElement>('[aria-current]')
    row?.scrollIntoView?.({ block: 'nearest' })
    const isGone = lastId.current !== undefined && !roles.has(lastId.current)
    lastId.current = selectedId
    // The dialog that asked before deleting gives the focus back first.
    if (isGone) setTimeout(() => document.activeElement === document.body && row?.focus({ preventScroll: true }))
  }, [selectedId])
  return lists
}

interface RoleButtonProps {
  role: RoleListEntry
  active: boolean
  onSelect: (id: Snowflake) => void
}

const RoleListItem = memo(function RoleListItem({
  role,
  active,
  movable,
  onSelect,
}: RoleButtonProps & { movable: boolean }) {
  const { t } = useCommunitySettingsI18n()
  const { node, setNodeRef, setActivatorNodeRef, attributes, listeners, transform, transition, isDragging } =
    useSortable({ id: role.id, disabled: { draggable: !movable } })
  const lockedHint = t('roles.lockedHint')
  return (
    <li
      ref={setNodeRef}
      className={joinClassNames('role-item', isDragging && 'is-dragging')}
      style={{ transform: shiftBy(transform && { x: 0, y: transform.y }, node.current), transition }}
    >
      {movable ? (
        <button
          ref={setActivatorNodeRef}
          type="button"
          className="role-mark role-handle"
          aria-label={t('roles.dragHandle', { name: role.name })}
          aria-describedby={attributes['aria-describedby']}
          {...listeners}
        >
          <Icon name="menu" size={14} />
        </button>
      ) : (
        <Tooltip content={lockedHint} side="left">
          <span role="img" aria-label={lockedHint} className="role-mark">
            <Icon name="lock" size={12} />
          </span>
        </Tooltip>
      )}
      <RoleButton role={role} active={active} onSelect={onSelect} />
    </li>
  )
})

const RoleButton = memo(function RoleButton({ role, active, onSelect }: RoleButtonProps) {
  const { t } = useCommunitySettingsI18n()
  return (
    <button
      type="button"
      aria-current={active || undefined}
      className={joinClassNames('role-select', active && 'is-active')}
      onClick={() => onSelect(role.id)}
    >
      <span className="role-dot" style={{ background: roleColorVar(role.color, 'var(--role-slate)') }} />
      <span className="qv-truncate">{role.isEveryone ? '@everyone' : role.name}</span>
      <span role="img" aria-label={t('roles.memberCount', { count: role.memberCount })} className="role-count">
        {role.memberCount}
      </span>
    </button>
  )
})
