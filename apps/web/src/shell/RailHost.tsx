import { Avatar, Rail, type RailCall, type RailProps, useCoarsePointer, useToast } from '@kelva/ui'
import { useCallback, useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { communityIdFromPath } from '../core/communities/communityLinks'
import { railToastRef, useOpenFolders } from '../core/communities/folders'
import { communityEntrance } from '../core/communities/lastPlace'
import { railDnd, railTools } from '../core/frame/shellModules'
import { openModal } from '../core/frame/shellStores'
import { dmDisplayName } from '../core/people/conversations'
import { useGatewayStore } from '../core/realtime/store'
import { selectUnreadDmCount, toBasicPersonView } from '../core/realtime/views'
import { hasPage } from '../core/routes/pages'
import { useI18nNamespace } from '../core/texts/i18n'
import { useVoiceSessionStore } from '../core/voice/session'
import { communityMenuItems } from './menus/communityMenu'
import { folderMenuItems } from './menus/folderMenu'
import { GroupDmIcon } from './parts/GroupDmIcon'
import { RailEntryList, type RailListProps } from './RailEntryList'
import { useRailRows } from './railRows'
import { useDragLayer } from './useDragLayer'

const AREAS: readonly [path: string, area: RailProps['home']][] = [
  ['/messages', 'dm'],
  ['/discover', 'discover'],
  ['/staff', 'admin'],
  ['/c/', null],
]

/** A second press on the same icon is no step that the browser's Back would have to undo. */
function useGo() {
  const navigate = useNavigate()
  return useCallback((path: string) => navigate(path, { replace: path === window.location.pathname }), [navigate])
}

/** The community rail, filled from the realtime state. */
export function RailHost({ settled = false }: { settled?: boolean }) {
  const go = useGo()
  const { pathname } = useLocation()
  const { toast } = useToast()
  useEffect(() => {
    railToastRef.current = toast
    return () => {
      railToastRef.current = null
    }
  }, [toast])

  const activeCommunityId = communityIdFromPath(pathname)
  const area = AREAS.find(([path]) => pathname.startsWith(path))
  const unreadDms = useGatewayStore(selectUnreadDmCount)
  const isStaff = useSessionStore((state) => Boolean(state.me?.staffRole)) && hasPage('/staff')
  const call = useOngoingCall()

  const list = useRailList(activeCommunityId)
  const openSize = list.entries.reduce(
    (sum, row) => sum + 1 + (row.kind === 'folder' && list.open.has(row.view.folder.id) ? row.view.items.length : 0),
    0,
  )
  const dnd = useDragLayer(railDnd, settled && list.onStep !== undefined, '.qv-rail:is(:hover, :has(:focus-visible))')
  const List = dnd?.RailDndList ?? RailEntryList

  return (
    <Rail
      activeCommunityId={activeCommunityId}
      home={area ? area[1] : 'home'}
      messagesUnread={unreadDms > 0}
      messagesMentions={unreadDms}
      call={call}
      onSelectHome={() => go('/home')}
      onSelectMessages={() => go('/messages')}
      onAddCommunity={() => openModal({ kind: 'create-community' })}
      onDiscover={() => go('/discover')}
      onAdmin={isStaff ? () => go('/staff') : undefined}
      listRevision={openSize}
    >
      <List {...list} />
    </Rail>
  )
}

function useRailList(activeCommunityId: string | null): RailListProps {
  const navigate = useNavigate()
  const go = useGo()
  const { t } = useI18nNamespace('community')
  const isTouchFirst = useCoarsePointer()
  const open = useOpenFolders()
  const entries = useRailRows(activeCommunityId)
  const actions = useMemo(
    (): Omit<RailListProps, 'entries' | 'open'> => ({
      onSelectCommunity: (id) => go(communityEntrance(id)),
      communityMenu: (id) => communityMenuItems(useGatewayStore.getState(), id, t, navigate, 'context'),
      folderMenu: (id) => folderMenuItems(useGatewayStore.getState(), id, t),
      onStep: isTouchFirst
        ? undefined
        : async (key, direction) => {
            const { step } = await railTools.load()
            return step(key, direction)
          },
    }),
    [navigate, go, t, isTouchFirst],
  )
  return useMemo(() => ({ entries, open, ...actions }), [entries, open, actions])
}

/** The link back to the user's present call. */
function useOngoingCall(): RailCall | null {
  const { t } = useTranslation('shell')
  const go = useGo()
  const { pathname } = useLocation()
  const channelId = useVoiceSessionStore((voice) => (voice.isCall && voice.status !== 'idle' ? voice.channelId : null))
  const dm = useGatewayStore((state) => (channelId ? state.privateChannels[channelId] : undefined))
  const users = useGatewayStore((state) => (dm ? state.users : null))
  if (!dm || !users) return null
  const partner = dm.recipients[0]
  const path = `/messages/${dm.id}`
  return {
    label: t('nav.callRail', { name: dmDisplayName(dm, users, t('nav.dms')) }),
    active: pathname === path || pathname.startsWith(`${path}/`),
    onClick: () => go(path),
    face:
      dm.type === 'GROUP_DM' ? (
        <GroupDmIcon dm={dm} size={44} />
      ) : (
        <Avatar person={partner && toBasicPersonView(users[partner.id] ?? partner)} size={44} decorative />
      ),
  }
}
