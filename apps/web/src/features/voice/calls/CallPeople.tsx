import type { Snowflake, VoiceState } from '@kelva/contract/records'
import { Avatar } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useI18nNamespace } from '../../../core/texts/i18n'

interface CallPeopleProps {
  participants: readonly VoiceState[]
  ringing: readonly Snowflake[]
  people: Readonly<Record<Snowflake, PersonView>>
}

/** The people in a call and those being called, for somebody who has not joined. */
export function CallPeople({ participants, ringing, people }: CallPeopleProps) {
  const { t } = useI18nNamespace('voice')
  const entry = (id: Snowflake, isRinging: boolean) => {
    const person = people[id]
    return (
      person && (
        <li key={id} className={isRinging ? 'is-ringing' : undefined}>
          <Avatar person={person} size={40} decorative />
          <span>{isRinging ? t('call.ringingName', { name: person.name }) : person.name}</span>
        </li>
      )
    )
  }
  return (
    <ul className="vc-people" aria-label={t('call.participants')}>
      {participants.map(({ userId }) => entry(userId, false))}
      {ringing.map((id) => entry(id, true))}
    </ul>
  )
}
