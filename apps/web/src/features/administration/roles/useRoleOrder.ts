import type { RoleListEntry } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useCallback, useMemo, useRef, useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { saveRoleMoves } from './api'
import { moveRoles, type RoleMove, type RoleOrder } from './roleOrder'

/**
 * The order of the roles above @everyone, and the functions that change it. Moves are shown at once and saved in one
 * request after another; moves during a request are sent together after it.
 */
export function useRoleOrder(communityId: Snowflake, roles: readonly RoleListEntry[]) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const [unsaved, setUnsaved] = useState<readonly RoleMove[]>([])
  const queue = useRef(unsaved)

  const order = useMemo<RoleOrder>(() => {
    const stored = roles.filter(({ isEveryone }) => !isEveryone).map(({ id }) => id)
    return moveRoles(stored, unsaved)
  }, [roles, unsaved])

  const move = useCallback(
    (next: RoleMove) => {
      const setQueue = (moves: readonly RoleMove[]) => {
        queue.current = moves
        setUnsaved(moves)
      }
      async function saveAll() {
        const actorId = useGatewayStore.getState().me?.id
        while (queue.current.length > 0 && useGatewayStore.getState().me?.id === actorId) {
          const sent = queue.current
          await saveRoleMoves(communityId, sent).catch((error) =>
            toast({ id: 'cs-role-order', tone: 'error', title: t('roles.reorderFailed'), sub: errorText(error) }),
          )
          setQueue(queue.current.slice(sent.length))
        }
      }
      const isSaving = queue.current.length > 0
      setQueue([...queue.current, next])
      if (!isSaving) void saveAll()
    },
    [communityId, t, toast, errorText],
  )

  return { order, move }
}
