import type { Snowflake } from '@kelva/contract/records'
import type { VoicePrefs } from '@kelva/contract/userSettings'
import { Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { useGatewayStore } from '../../../core/realtime/store'
import { percentText } from '../../../core/texts/i18n'
import { useVoicePeople } from '../../../core/voice/people'
import { useLocalMuteStore } from '../../../core/voice/self'
import { SettingRow, SettingsBlock } from '../../../shell/settingsKit'

/** The people whose volume the user has changed. */
export function PerUserVolumes({ userVolumes }: Pick<VoicePrefs, 'userVolumes'>) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  const { muted, toggle, clear } = useLocalMuteStore()
  const users = useGatewayStore((state) => state.users)
  const userIds = [...new Set([...Object.keys(userVolumes), ...Object.keys(muted)])]
  const people = useVoicePeople(null, userIds)

  const facts = (userId: Snowflake) => {
    const volume = userVolumes[userId]
    return [muted[userId] && t('settings.localMuted'), volume !== undefined && percentText(volume)]
      .filter(Boolean)
      .join(' · ')
  }
  function reset(userId: Snowflake) {
    if (muted[userId]) toggle(userId)
    if (!(userId in userVolumes)) return
    void save(({ voice }) => {
      const { [userId]: _former, ...others } = voice.userVolumes
      return { voice: { userVolumes: others } }
    })
  }
  function resetAll() {
    clear()
    if (Object.keys(userVolumes).length > 0) void save({ voice: { userVolumes: {} } })
  }

  return (
    <SettingsBlock
      id="vs-users"
      title={t('settings.usersTitle')}
      description={t('settings.usersHelp')}
      actions={
        userIds.length > 0 && (
          <Button size="sm" variant="secondary" onClick={resetAll}>
            {t('settings.resetAll')}
          </Button>
        )
      }
    >
      {userIds.length === 0 && <p className="vs-note qv-t-sm qv-c-3">{t('settings.usersEmpty')}</p>}
      {userIds.map((userId) => (
        <SettingRow
          key={userId}
          label={users[userId] ? people[userId]?.name : userId}
          description={facts(userId)}
          control={
            <Button size="sm" variant="ghost" onClick={() => reset(userId)}>
              {t('settings.reset')}
            </Button>
          }
        />
      ))}
    </SettingsBlock>
  )
}
