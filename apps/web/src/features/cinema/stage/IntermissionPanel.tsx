/*
 * Tells everybody that the film is on a break and how long it still lasts. Whoever holds the
 * remote can end the break early, and the owner of a showing can open or close the audience's
 * microphones. Both buttons only send a request; what is shown follows the salon store.
 */
import type { Salon } from '@kelva/contract/cinema'
import { Button, formatDuration, Icon } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import { changeSalon } from '../changeSalon'
import { useSalonStore } from '../salonStore'
import { useSecondsUntil } from '../serverMoments'

/** Shown during the break, while the film is paused for everybody. */
export function IntermissionPanel({ endsAt }: { endsAt: number | null }) {
  const { t } = useI18nNamespace('cinema')
  // Rounded up on the server's clock: 89.2 seconds left show as 90. It stays at 0 after the end,
  // since the panel does not end the break itself; without an end time it is null and no timer is
  // shown.
  const left = useSecondsUntil(endsAt)
  const salon = useSalonStore((state) => state.salon)
  const isOwner = useSalonStore((state) => state.me.owner)
  // Separate from ownership, as members other than the owner can hold the remote.
  const hasRemote = useSalonStore((state) => state.me.remote)
  const { isBusy, run } = useAction(t('break.failed'))
  if (!salon) return null
  const isShowing = salon.type === 'community'

  return (
    <div className="cin-panel cin-break">
      <div className="cin-break-text" role="status">
        <Icon name="clock" size={24} />
        <h2>{t('break.title')}</h2>
        {/* Screen readers announce the break once, not every second. */}
        {left !== null && (
          <span className="cin-break-left" role="timer" aria-live="off">
            {formatDuration(left)}
          </span>
        )}
        <p>{t('break.body')}</p>
        {isShowing && !isOwner && salon.openMics && <p>{t('showing.micsOpen')}</p>}
      </div>
      <div className="cin-panel-acts">
        {isShowing && isOwner && <MicrophoneSwitch salon={salon} />}
        {hasRemote && (
          <Button
            variant="secondary"
            loading={isBusy}
            onClick={() => void run(() => cinemaApi.intermission(salon.id, 'end'))}
          >
            {t('break.end')}
          </Button>
        )}
      </div>
    </div>
  )
}

/** Lets the audience of a showing speak during the break. */
function MicrophoneSwitch({ salon }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  // Its own busy state, so switching the microphones does not put the button that ends the break
  // into loading.
  const { isBusy, run } = useAction(t('break.failed'))
  const { openMics } = salon
  return (
    <Button
      variant={openMics ? 'secondary' : 'primary'}
      icon={openMics ? 'mic-off' : 'mic'}
      loading={isBusy}
      onClick={() => void run(() => changeSalon(salon, { openMics: !openMics }))}
    >
      {t(openMics ? 'showing.closeMics' : 'showing.openMics')}
    </Button>
  )
}
