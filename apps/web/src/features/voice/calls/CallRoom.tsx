import type { PersonView } from '@kelva/ui/views'
import type { Snowflake, VoiceState } from '../../../core/records'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { RoomGrid } from '../room/RoomGrid'

interface CallRoomProps {
  participants: readonly VoiceState[]
  ringing: readonly Snowflake[]
  people: Readonly<Record<Snowflake, PersonView>>
  meId: Snowflake | null
  focusKey: string | null
  onFocusKey: (key: string | null) => void
}

/** The call from inside: the others, whoever is still being called, and the controls. */
export function CallRoom({ participants, ringing, people, meId, focusKey, onFocusKey }: CallRoomProps) {
  const { t } = useI18nNamespace('voice')
  const isConnecting = useVoiceSessionStore(({ status }) => status !== 'connected')
  const names = ringing.flatMap((id) => people[id]?.name ?? [])
  return (
    <>
      <div className="vc-room">
        <RoomGrid
          communityId={null}
          states={participants}
          people={people}
          meId={meId}
          layout="sidebar"
          focusKey={focusKey}
          onFocusKey={onFocusKey}
          fitHeight
        />
      </div>
      <p className="vc-ringing qv-c-2" aria-live="polite">
        {names.length > 0 && t('call.ringingPeople', { names: names.join(', ') })}
      </p>
      <div className="vc-dock">{isConnecting && <span className="qv-c-2">{t('state.connecting')}</span>}</div>
    </>
  )
}
