import type { Snowflake, VoiceState } from '@kelva/contract/records'
import { Button } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { CallControls } from '../controls/CallControls'
import { RoomGrid } from '../room/RoomGrid'
import { retryVoice } from '../runtime'

interface CallRoomProps {
  participants: readonly VoiceState[]
  ringing: readonly Snowflake[]
  people: Readonly<Record<Snowflake, PersonView>>
  meId: Snowflake | null
  focusKey: string | null
  onFocusKey: (key: string | null) => void
}

/** The call from inside: the other people, those being called, and the controls. */
export function CallRoom({ participants, ringing, people, meId, focusKey, onFocusKey }: CallRoomProps) {
  const { t } = useI18nNamespace('voice')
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
      <div className="vc-dock">
        <ConnectionState />
        <CallControls />
      </div>
    </>
  )
}

function ConnectionState() {
  const { t } = useI18nNamespace('voice')
  const status = useVoiceSessionStore((session) => session.status)
  if (status === 'connected') return null
  if (status !== 'failed') {
    return <span className="qv-c-2">{t(status === 'reconnecting' ? 'state.reconnecting' : 'state.connecting')}</span>
  }
  return (
    <span className="vc-failed">
      {t('state.failed')}
      <Button size="sm" variant="secondary" icon="refresh" onClick={() => void retryVoice()}>
        {t('notice.retry')}
      </Button>
    </span>
  )
}
