/*
 * Offers the choice between all messages and mentions as a radio group within a settings block. It
 * keeps no state and saves nothing: the value comes from the caller, and a choice goes back
 * through onChange.
 */
import type { CommunityDetail } from '@kelva/contract/communities'
import { RadioGroup } from '@kelva/ui'
import { useCommunitySettingsI18n } from '../../shell/parts/texts'
import { SettingsBlock } from '../../shell/settingsKit'

/**
 * Taken from the contract's record, so that the caller's draft and this block agree on the
 * possible values without a second list of them.
 */
type DefaultNotifications = CommunityDetail['defaultNotifications']

interface DefaultNotificationsBlockProps {
  id: string
  value: DefaultNotifications
  onChange: (value: DefaultNotifications) => void
}

/** The notifications for members who have not chosen their own. */
export function DefaultNotificationsBlock({ id, value, onChange }: DefaultNotificationsBlockProps) {
  const { t } = useCommunitySettingsI18n()
  return (
    <SettingsBlock id={id} title={t('overview.notificationsTitle')} description={t('overview.notificationsHelp')}>
      <RadioGroup
        label={t('overview.notificationsTitle')}
        value={value}
        onValueChange={onChange}
        options={[
          { value: 'ALL', label: t('overview.notifyAll'), description: t('overview.notifyAllHelp') },
          { value: 'MENTIONS', label: t('overview.notifyMentions'), description: t('overview.notifyMentionsHelp') },
        ]}
      />
    </SettingsBlock>
  )
}
