import type { RoleListEntry } from '@kelva/contract/communities'
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { Button } from '@kelva/ui'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { useCommunityRoles } from '../../../core/communities/communities'
import { hierarchyContext, useCommunityPermissions } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useDraft } from '../../../shell/parts/draft'
import { mergeMasks } from '../../../shell/parts/edits'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { blockIfDirty } from '../../../shell/parts/unsaved'
import { useAction } from '../../../shell/parts/useAction'
import { LoadedData } from '../../../shell/settingsKit'
import type { SectionProps } from '../sections'
import { createRole, isRoleBelowUser } from './api'
import { RoleEditor } from './RoleEditor'
import { RoleList } from './RoleList'
import { toRoleDraft } from './roleDraft'
import { useRoleOrder } from './useRoleOrder'
import './roles.css'

const MERGES = { permissions: mergeMasks }

/** The roles of a community: their ranks, and their permissions. */
export function RolesSection({ communityId }: SectionProps) {
  return (
    <LoadedData query={useCommunityRoles(communityId)} rows={7}>
      {(roles) => <Roles communityId={communityId} roles={roles} />}
    </LoadedData>
  )
}

function Roles({ communityId, roles }: SectionProps & { roles: RoleListEntry[] }) {
  const { t } = useCommunitySettingsI18n()
  const isBelowUser = useRank(communityId)
  const { order, move } = useRoleOrder(communityId, roles)
  const [selectedId, setSelectedId] = useState<Snowflake>()
  const find = (id?: Snowflake) => roles.find((role) => role.id === id)
  const selected = find(selectedId) ?? find(order[0]) ?? find(communityId)
  // It stays chosen when others move another role to the top.
  if (selected && selected.id !== selectedId) setSelectedId(selected.id)

  const stored = useMemo(() => selected && toRoleDraft(selected), [selected])
  const draft = useDraft(stored, selected?.id, MERGES)
  const { reset } = draft

  const shownId = selected?.id
  const select = useCallback(
    (id: Snowflake) => {
      if (id === shownId || blockIfDirty()) return
      reset()
      setSelectedId(id)
    },
    [shownId, reset],
  )
  const { isCreating, create } = useCreateRole(communityId, roles, select)
  const isFull = roles.length >= LIMITS.rolesPerCommunity

  return (
    <div className="roles-frame">
      <div className="roles">
        <div className="roles-side">
          <p className="qv-t-sm qv-c-3">{t('roles.listHelp')}</p>
          <Button size="sm" icon="plus" loading={isCreating} disabled={isFull} onClick={create}>
            {t('roles.create')}
          </Button>
          {isFull && <p className="qv-t-sm">{t('roles.full', { max: LIMITS.rolesPerCommunity })}</p>}
          <RoleList
            roles={roles}
            order={order}
            selectedId={shownId}
            onSelect={select}
            isMovable={isBelowUser}
            onMove={move}
          />
        </div>
        {selected && draft.value && (
          <RoleEditor
            key={selected.id}
            communityId={communityId}
            role={selected}
            isBelowUser={isBelowUser(selected)}
            draft={{ ...draft, value: draft.value }}
          />
        )}
      </div>
    </div>
  )
}

/** Returns which roles the user outranks, as a new function whenever that may have changed. */
function useRank(communityId: Snowflake): (role: RoleListEntry) => boolean {
  const hierarchy = useGatewayStore((state) => hierarchyContext(state, communityId))
  const rights = useCommunityPermissions(communityId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the answers follow from these two.
  return useCallback((role) => isRoleBelowUser(communityId, role), [communityId, hierarchy, rights])
}

function useCreateRole(communityId: Snowflake, roles: readonly RoleListEntry[], select: (id: Snowflake) => void) {
  const { t } = useCommunitySettingsI18n()
  const { isBusy: isCreating, run } = useAction()
  const [createdId, setCreatedId] = useState<Snowflake>()

  // The list shows the new role a moment after the answer.
  useEffect(() => {
    if (!createdId || !roles.some(({ id }) => id === createdId)) return
    setCreatedId(undefined)
    select(createdId)
  }, [createdId, roles, select])

  function create() {
    if (blockIfDirty()) return
    void run(() => createRole(communityId, t('roles.newRoleName')), { done: ({ id }) => setCreatedId(id) })
  }
  return { isCreating, create }
}
