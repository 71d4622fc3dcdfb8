/*
 * Shows an icon, a title and a line of text at the start of a conversation. An empty or missing
 * topic gives way to a default text for the kind of conversation.
 */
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
  // `isDm` wins over the icon. Otherwise 'voice-channel' and 'stage' share the room texts, so
  // 'stage' leads to `welcome.roomTitle`, and null selects the general keys.
  const kind = isDm ? 'dm' : icon === 'voice-channel' || icon === 'stage' ? 'room' : null
  return (
    <div className="chat-welcome">
      <span className="chat-welcome-icon">
        <Icon name={isDm ? 'messages' : icon} size={34} />
      </span>
      <h2>{t(kind ? `welcome.${kind}Title` : 'welcome.title', { name })}</h2>
      <p>{topic || t(kind ? `welcome.${kind}Body` : 'welcome.body', { name })}</p>
    </div>
  )
}
