/*
 * Draws what a template would create: its categories with their channels on one side, its roles on
 * the other, under a header with the name and icon chosen so far. It keeps no state and changes
 * nothing; the wizard passes in the values.
 */
import type { CommunityTemplate } from '@kelva/contract/communities'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { CommunityIcon, Icon } from '@kelva/ui'
import { channelIcon } from '../../../core/communities/channelIcons'
import { useI18nNamespace } from '../../../core/texts/i18n'

interface ChannelsStepProps {
  name: string
  /**
   * The address of a local preview or null, in which case `CommunityIcon` gets no image and has
   * just the name to work with.
   */
  iconSrc: string | null
  /**
   * Categories and roles are keyed by their names, so these must be unique within a template.
   * Channels are keyed by position, which suffices because the list is not reordered here.
   */
  template: CommunityTemplate
}

/** A preview of the new community's channels. */
export function ChannelsStep({ name, iconSrc, template }: ChannelsStepProps) {
  const { t } = useI18nNamespace('community')
  // For a private channel the lock variant of the icon replaces the one of its type, so a private
  // voice channel is not recognisable as voice. The notes for read-only and private are
  // independent, and a channel can carry both. Role colours go through `roleColorVar`, with slate
  // given as the fallback.
  return (
    <div className="cwiz-preview">
      <div className="cwiz-preview-head">
        <CommunityIcon name={name} image={iconSrc ? { src: iconSrc, art: null } : null} size={44} radius={14} />
        <span className="cwiz-preview-name">
          <span className="qv-t-h3 qv-truncate">{name}</span>
          <span className="qv-t-caption qv-c-3">{template.name}</span>
        </span>
      </div>
      <div className="cwiz-preview-columns">
        <section aria-label={t('wizard.channelsLabel')}>
          {template.categories.map((category) => (
            <div key={category.name} role="group" aria-label={category.name}>
              <h3 className="cwiz-category">
                <Icon name="chevron-down" size={12} />
                {category.name}
              </h3>
              <ul className="cwiz-channels">
                {category.channels.map((channel, index) => (
                  <li key={index}>
                    <Icon name={channel.private ? 'private-channel' : channelIcon(channel.type)} size={18} />
                    <span className="qv-truncate">{channel.name}</span>
                    {channel.readOnly && <small>{t('wizard.readOnly')}</small>}
                    {channel.private && <small>{t('wizard.privateChannel')}</small>}
                  </li>
                ))}
              </ul>
            </div>
          ))}
        </section>
        <section aria-label={t('wizard.rolesLabel')}>
          <h3 className="cwiz-category">{t('wizard.rolesLabel')}</h3>
          <ul className="cwiz-channels">
            {template.roles.map((role) => (
              <li key={role.name}>
                <i className="cwiz-role" style={{ background: roleColorVar(role.color, 'var(--role-slate)') }} />
                <span className="qv-truncate">{role.name}</span>
              </li>
            ))}
          </ul>
          <p className="qv-t-caption qv-c-3 cwiz-note">{t('wizard.editLater')}</p>
        </section>
      </div>
    </div>
  )
}
