import type { Snowflake } from '@kelva/contract/records'
import { ROLE_COLORS, roleColorVar } from '@kelva/tokens/roleColors'
import type { MenuEntry } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { railTools } from '../../core/frame/shellModules'
import { openModal } from '../../core/frame/shellStores'
import { readableChannelIds } from '../../core/messages/acks'
import type { GatewayState } from '../../core/realtime/store'
import { markReadItem } from './communityMenu'
import './menus.css'

/** The menu of a folder of the rail. `t` translates the `community` texts. */
export function folderMenuItems(state: GatewayState, folderId: Snowflake, t: TFunction): MenuEntry[] {
  const folder = state.railFolders.find(({ id }) => id === folderId)
  if (!folder) return []
  return [
    markReadItem(
      state,
      folder.communityIds.flatMap((id) => readableChannelIds(state, id)),
      t,
    ),
    '-',
    {
      id: 'rename',
      icon: 'edit',
      label: t('rail.folder.rename'),
      onSelect: () => openModal({ kind: 'folder-settings', folderId, focus: 'name' }),
    },
    {
      id: 'color',
      icon: 'palette',
      label: t('rail.folder.color'),
      items: [null, ...ROLE_COLORS].map((color) => ({
        id: `color-${color ?? 'default'}`,
        label: t(`rail.folder.colors.${color ?? 'default'}`),
        checked: folder.color === color,
        meta: <Swatch color={color} />,
        onSelect: railTools.run((tools) => tools.recolorFolder(folderId, color)),
      })),
    },
    {
      id: 'settings',
      icon: 'settings',
      label: t('rail.folder.settings'),
      onSelect: () => openModal({ kind: 'folder-settings', folderId }),
    },
    '-',
    {
      id: 'dissolve',
      icon: 'category',
      label: t('rail.folder.dissolve'),
      onSelect: railTools.run((tools) => tools.dissolveFolder(folderId)),
    },
  ]
}

const Swatch = ({ color }: { color: string | null }) => (
  <span
    className="qv-rfolder-swatch"
    style={{ background: roleColorVar(color) ?? 'var(--brand-lilac)' }}
    aria-hidden="true"
  />
)
