import { MAX_EXEMPT_CHANNELS, MAX_EXEMPT_ROLES } from '@kelva/contract/automodRequests'
import type { Channel, Snowflake } from '@kelva/contract/records'
import { useCallback, useMemo } from 'react'
import { channelIcon } from '../../../core/communities/channelIcons'
import { SettingsBlock } from '../../../shell/settingsKit'
import { useChannelTree, useCommunityRolesByPosition } from '../../administration'
import { useSafetyI18n } from '../safety/texts'
import { AutoModPicker, type PickerItem } from './AutoModPicker'
import { autoModFieldId, type RuleFieldsProps } from './fields'

/** The roles and channels that the rule ignores. */
export function ExemptionsBlock({ draft, update, errorOf, communityId }: RuleFieldsProps & { communityId: Snowflake }) {
  const { t } = useSafetyI18n()
  const changeRoles = useCallback((exemptRoles: Snowflake[]) => update({ exemptRoles }), [update])
  const changeChannels = useCallback((exemptChannels: Snowflake[]) => update({ exemptChannels }), [update])
  return (
    <SettingsBlock id="am-exempt" title={t('editor.exemptTitle')} description={t('editor.exemptHelp')}>
      <div className="mod-pair">
        <AutoModPicker
          id={autoModFieldId('exemptRoles')}
          legend={t('editor.exemptRoles')}
          items={useRoleItems(communityId)}
          selected={draft.exemptRoles}
          onChange={changeRoles}
          max={MAX_EXEMPT_ROLES}
          searchLabel={t('editor.searchRoles')}
          emptyText={t('editor.noRoles')}
          unknownLabel={t('editor.deletedRole')}
          error={errorOf('exemptRoles')}
        />
        <AutoModPicker
          id={autoModFieldId('exemptChannels')}
          legend={t('editor.exemptChannels')}
          help={t('editor.exemptChannelsHelp')}
          items={useChannelItems(communityId)}
          selected={draft.exemptChannels}
          onChange={changeChannels}
          max={MAX_EXEMPT_CHANNELS}
          searchLabel={t('editor.searchChannels')}
          emptyText={t('editor.noChannels')}
          unknownLabel={t('editor.deletedChannel')}
          error={errorOf('exemptChannels')}
        />
      </div>
    </SettingsBlock>
  )
}

function useRoleItems(communityId: Snowflake): PickerItem[] {
  const roles = useCommunityRolesByPosition(communityId)
  return useMemo(
    () => roles.filter(({ isEveryone }) => !isEveryone).map(({ id, name, color }) => ({ id, label: name, color })),
    [roles],
  )
}

function useChannelItems(communityId: Snowflake): PickerItem[] {
  const { t } = useSafetyI18n()
  const { loose, categories } = useChannelTree(communityId)
  return useMemo(() => {
    const itemOf = ({ id, name, type }: Channel) => ({ id, label: name ?? '', icon: channelIcon(type) })
    return [
      ...loose.map(itemOf),
      ...categories.flatMap(({ category, channels }) => [
        { ...itemOf(category), note: t('editor.category') },
        ...channels.map((channel) => ({ ...itemOf(channel), isIndented: true })),
      ]),
    ]
  }, [loose, categories, t])
}
