/*
 * Lets the user look at role permissions for the whole community or for one channel or category,
 * and filter them by a search. The chosen identifier is looked up in the gateway store, and the
 * channel found there, or its absence, decides the table's cells and rows, its name, the help text
 * and the links. Role and overwrite data are parsed and given to the matrix builder, whose sorted
 * roles and rows go to the table together. The page edits nothing itself; it links to the role and
 * channel settings.
 */
import { PERMISSION_NAMES, parsePermissions, resolveOverwrite } from '@kelva/contract/permissions'
import type { Channel, Snowflake } from '@kelva/contract/records'
import { Icon, Input, SelectField } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { Link } from 'react-router'
import { channelSettingsPath } from '../../../core/communities/communityLinks'
import { useGatewayStore } from '../../../core/realtime/store'
import { hasPage } from '../../../core/routes/pages'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsSectionLink } from '../../../shell/settingsKit'
import { useWayBack } from '../channelSettings/useWayBack'
import { useChannelTree, useCommunityRolesByPosition } from '../channels'
import { overwritableFlags } from '../permissions/overwritableFlags'
import { useFoundPermissions } from '../permissions/useFoundPermissions'
import type { SectionProps } from '../sections'
import { CellMark, MatrixTable } from './MatrixTable'
import { buildPermissionMatrix, type CellGlyph } from './permissionMatrix'
import '@kelva/ui/components/Button/Button.css'
import './matrix.css'

/**
 * Each glyph with the last part of its text key. The marks get no label here because the text
 * follows them.
 */
const LEGEND: [CellGlyph, string][] = [
  ['allow', 'allow'],
  ['admin', 'admin'],
  ['ow-allow', 'overwriteAllow'],
  ['ow-deny', 'overwriteDeny'],
  ['implicit', 'implicit'],
  ['none', 'none'],
]

/** Every permission of every role at a glance. Changes are made where the links lead. */
export function PermissionMatrix({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  // The empty string stands for the whole community and is also the value of the first option. The
  // state may keep the identifier of a deleted channel, so the rest of the page goes by the
  // channel that was found, not by this value.
  const [chosenId, setChosenId] = useState<Snowflake>('')
  // If somebody deletes the channel meanwhile, the table shows the whole community.
  const channel = useGatewayStore((state) => state.channels[chosenId])
  // Use these roles for the columns, not the ones from the store: they are sorted by the builder,
  // and the cells follow that order.
  const { roles, rows } = useMatrix(communityId, channel)
  const [search, setSearch] = useState('')
  // Filters by visibility only. The matrix is not built again when the search changes.
  const isFound = useFoundPermissions(search)
  return (
    <>
      <p className="qv-t-body qv-c-2 perm-matrix-lead">{t('permissionsMatrix.lead')}</p>
      <div className="perm-matrix-tools">
        <ScopeField communityId={communityId} value={channel?.id ?? ''} onChange={setChosenId} />
        <Input
          icon="search"
          type="search"
          label={t('permissionsMatrix.search')}
          autoComplete="off"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
        <EditLinks communityId={communityId} channel={channel} />
      </div>
      <p className="qv-t-sm qv-c-3">
        {t(channel ? 'permissionsMatrix.scopeHelpChannel' : 'permissionsMatrix.scopeHelpCommunity')}
      </p>
      <ul className="perm-legend" aria-label={t('permissionsMatrix.legendLabel')}>
        {LEGEND.map(([glyph, text]) => (
          <li key={glyph}>
            <CellMark glyph={glyph} />
            {t(`permissionsMatrix.legend.${text}`)}
          </li>
        ))}
      </ul>
      <MatrixTable
        communityId={communityId}
        scope={useScopeName(channel)}
        roles={roles}
        rows={rows}
        isShown={isFound}
      />
      <p className="qv-t-caption qv-c-3">{t('permissionsMatrix.note')}</p>
    </>
  )
}

/**
 * Builds the matrix for a channel, or for the community if there is none, and keeps it until one
 * of its inputs changes.
 */
function useMatrix(communityId: Snowflake, channel: Channel | undefined) {
  const roles = useCommunityRolesByPosition(communityId)
  // Only these two fields of a channel matter to the matrix. Depending on them rather than on the
  // channel spares a rebuild, and new cells in the table, when another field changes.
  const { type, overwrites } = channel ?? {}
  // Permissions become bigint here because the builder works with bit flags. Null overwrites mean
  // the community, where grants are shown as they are. An empty list still means a channel, so a
  // role that cannot see it loses its other permissions there. The channel type also narrows the
  // rows to those that can be overwritten.
  return useMemo(
    () =>
      buildPermissionMatrix({
        communityId,
        roles: roles.map((role) => ({ ...role, permissions: parsePermissions(role.permissions) })),
        overwrites: overwrites?.map(resolveOverwrite) ?? null,
        names: type ? overwritableFlags(type) : PERMISSION_NAMES,
      }),
    [communityId, roles, type, overwrites],
  )
}

/**
 * Gives the table its accessible name, such as "#genel" for a text channel. A category gets a text
 * of its own, without the # sign.
 */
function useScopeName(channel: Channel | undefined): string {
  const { t } = useCommunitySettingsI18n()
  if (!channel) return t('permissionsMatrix.scopeCommunity')
  const { type, name } = channel
  return type === 'CATEGORY' ? t('permissionsMatrix.categoryOption', { name }) : `#${name}`
}

/**
 * An empty value, both in and out, means the whole community.
 */
interface ScopeFieldProps extends SectionProps {
  value: Snowflake
  onChange: (channelId: Snowflake) => void
}

/**
 * Offers the community first, then the channels outside any category, then each category with its
 * channels.
 */
function ScopeField({ communityId, value, onChange }: ScopeFieldProps) {
  const { t } = useCommunitySettingsI18n()
  // A category appears twice below: as the label of a group, which cannot be selected, and as the
  // first option in it, because a category has permissions of its own to look at.
  const { loose, categories } = useChannelTree(communityId)
  // The type follows the name, as in "#Lobi · Ses", so that channels with equal names can be told
  // apart.
  const option = ({ id, name, type }: Channel) => (
    <option key={id} value={id}>
      {`#${name} · ${t(`channels.types.${type}`)}`}
    </option>
  )
  return (
    <SelectField label={t('permissionsMatrix.scope')} value={value} onChange={(event) => onChange(event.target.value)}>
      <option value="">{t('permissionsMatrix.scopeCommunity')}</option>
      {loose.length > 0 && <optgroup label={t('permissionsMatrix.uncategorized')}>{loose.map(option)}</optgroup>}
      {categories.map(({ category: { id, name }, channels }) => (
        <optgroup key={id} label={name}>
          <option value={id}>{t('permissionsMatrix.categoryOption', { name })}</option>
          {channels.map(option)}
        </optgroup>
      ))}
    </SelectField>
  )
}

/**
 * The link to the roles is always there. The one to the channel needs an existing channel and a
 * page to lead to.
 */
function EditLinks({ communityId, channel }: SectionProps & { channel: Channel | undefined }) {
  const { t } = useCommunitySettingsI18n()
  // Travels as navigation state with the channel link only.
  const wayBack = useWayBack()
  // These are links that look like buttons, which is why the stylesheet of Button is imported here
  // by itself.
  const look = 'qv-btn qv-btn--secondary qv-btn--sm'
  return (
    <div className="perm-matrix-links">
      <SettingsSectionLink communityId={communityId} section="roles" className={look}>
        <Icon name="roles" size={16} />
        {t('permissionsMatrix.editRoles')}
      </SettingsSectionLink>
      {channel && hasPage(channelSettingsPath('0', '0')) && (
        <Link to={`${channelSettingsPath(communityId, channel.id)}/permissions`} state={wayBack} className={look}>
          <Icon name="permissions" size={16} />
          {t('permissionsMatrix.editChannel')}
        </Link>
      )}
    </div>
  )
}
