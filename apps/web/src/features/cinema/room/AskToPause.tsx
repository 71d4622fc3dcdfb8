/*
 * Draws a button that asks the server for a pause, or an unavailable one with the reason. A
 * request that succeeds stores the time from which the next may be sent, and each render compares
 * that time and the playback status with the present.
 */
import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { Button, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useRedrawAt } from '../../../core/hooks/runAt'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import { UnavailableButton } from '../UnavailableButton'
import { usePlaybackStatus } from '../usePlaybackStatus'

const TOAST_ID = 'cinema-pause-asked'

/** The audience of a showing cannot pause, but it can ask for a pause. */
export function AskToPause({ salonId }: { salonId: Snowflake }) {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const status = usePlaybackStatus()
  const { isBusy, run } = useAction(t('showing.askFailed'))
  const [mayAskAt, setMayAskAt] = useState<number | null>(null)
  // isTooEarly is worked out during a render, so without a render at this time the button could
  // stay unavailable after the wait.
  useRedrawAt(mayAskAt)

  const ask = () =>
    run(async () => {
      await cinemaApi.pauseRequest(salonId)
      // Reached only when the request succeeded; after a failure there is no wait, and the member
      // may ask again at once.
      setMayAskAt(Date.now() + CINEMA_LIMITS.pauseRequestWindowMs)
      toast({ id: TOAST_ID, tone: 'success', icon: 'clock', title: t('showing.asked') })
    })

  const look = { variant: 'secondary', size: 'sm', icon: 'clock' } as const
  const isTooEarly = mayAskAt !== null && mayAskAt > Date.now()
  // When both obstacles apply, the wait is the reason that is given.
  if (isTooEarly || (status !== 'playing' && status !== 'countdown')) {
    return (
      <UnavailableButton {...look} reason={t(isTooEarly ? 'showing.askWait' : 'showing.askNotRunning')}>
        {t('showing.ask')}
      </UnavailableButton>
    )
  }
  return (
    <Button {...look} loading={isBusy} onClick={() => void ask()}>
      {t('showing.ask')}
    </Button>
  )
}
