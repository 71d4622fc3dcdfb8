import { Icon, type IconName } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'

interface ChannelWelcomeProps {
  name: string
  topic?: string | null
  isDm: boolean
  icon?: IconName
}

/** The beginning of a conversation's history. */
export function ChannelWelcome({ name, topic, isDm, icon = 'text-channel' }: ChannelWelcomeProps) {
  const { t } = useI18nNamespace('chat')
  return (
    <div className="chat-welcome">
      <span className="chat-welcome-icon">
        <Icon name={isDm ? 'messages' : icon} size={34} />
      </span>
      <h2>{t(isDm ? 'welcome.dmTitle' : 'welcome.title', { name })}</h2>
      <p>{topic || t(isDm ? 'welcome.dmBody' : 'welcome.body', { name })}</p>
    </div>
  )
}
