/*
 * Shows one button that starts or ends the break, depending on the playback status. Without the
 * remote, or in a status that allows no break, it becomes an UnavailableButton with the reason.
 */
import type { PlaybackStatus } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { Button } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import { UnavailableButton } from '../UnavailableButton'

/**
 * Intermission belongs here too, or a running break could not be ended.
 */
const BREAKABLE: ReadonlySet<PlaybackStatus> = new Set(['playing', 'paused', 'countdown', 'intermission'])

interface BreakButtonProps {
  salonId: Snowflake
  status: PlaybackStatus
  hasRemote: boolean
}

/** Begins a break for everybody, or ends it. */
export function BreakButton({ salonId, status, hasRemote }: BreakButtonProps) {
  const { t } = useI18nNamespace('cinema')
  const { isBusy, run } = useAction(t('break.failed'))
  const isBreak = status === 'intermission'
  const toggle = () => cinemaApi.intermission(salonId, isBreak ? 'end' : 'start')

  if (!hasRemote || !BREAKABLE.has(status)) {
    // A missing remote is named first, even in the lobby, because waiting for the start would not
    // help that viewer.
    const reason = !hasRemote ? 'controls.noRemote' : status === 'lobby' ? 'controls.notStarted' : 'break.during'
    return (
      <UnavailableButton variant="ghost" icon="clock" reason={t(reason)}>
        {t('controls.intermission')}
      </UnavailableButton>
    )
  }
  return (
    <Button variant="ghost" icon="clock" loading={isBusy} onClick={() => void run(toggle)}>
      {t(isBreak ? 'break.end' : 'controls.intermission')}
    </Button>
  )
}
