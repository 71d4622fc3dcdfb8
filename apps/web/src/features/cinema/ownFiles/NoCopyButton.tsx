/*
 * Sends the owner of a salon word that this person has no copy of the film, then holds the button
 * back until the rate limit's window has passed. The time of sending is kept per salon in a map
 * outside the component, and each render derives from it when the button is free. Changing the map
 * redraws nothing by itself, so a redraw is planned for that moment.
 */
import { CINEMA_RATE_LIMITS } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { Button, useToast } from '@kelva/ui'
import { onAccountChange } from '../../../core/account/accountReset'
import { useRedrawAt } from '../../../core/hooks/runAt'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import { useSalonStore } from '../salonStore'
import { UnavailableButton } from '../UnavailableButton'

const TOAST_ID = 'cinema-no-copy'
/** Renders the button after it has become free, not a moment before. */
const MARGIN_MS = 50

/** When this person last sent it to the owner of each salon; it outlives the panels. */
const noCopySentAt = new Map<Snowflake, number>()
// The times belong to one account; kept after a change, they would block the button for somebody
// who has sent nothing.
onAccountChange(() => noCopySentAt.clear())

/**
 * A refusal by the rate limit is an answer here, not a failure: it gives false, and tell still
 * records the time and shows the waiting toast. Other errors are thrown on, so no time is recorded
 * for them.
 */
function wasToldBefore(error: unknown): false {
  if (error instanceof ApiError && error.code === 'RATE_LIMITED') return false
  throw error
}

/** Tells the owner that this person has no copy of the film. */
export function NoCopyButton({ salonId }: { salonId: Snowflake }) {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const { isBusy, run } = useAction(t('same.failed'))
  // Without an entry the sum stays at minus infinity, so the button is free and no redraw is
  // planned. An entry of 1000 with a window of 60000 would give 61000, and a redraw at 61050.
  const freeAt = (noCopySentAt.get(salonId) ?? Number.NEGATIVE_INFINITY) + CINEMA_RATE_LIMITS.noCopy.windowMs
  useRedrawAt(Number.isFinite(freeAt) ? freeAt + MARGIN_MS : null)

  const tell = () =>
    run(async () => {
      // Read before the request, so the toast names the owner as of the click, even if the store
      // changes meanwhile.
      const name = useSalonStore.getState().salon?.owner.displayName
      const isTold = await cinemaApi.noCopy(salonId).then(() => true, wasToldBefore)
      noCopySentAt.set(salonId, Date.now())
      toast(
        isTold
          ? { id: TOAST_ID, tone: 'success', icon: 'bell', title: t('same.sent', { name }), sub: t('same.sentSub') }
          : { id: TOAST_ID, tone: 'info', icon: 'clock', title: t('same.wait') },
      )
    })

  if (freeAt > Date.now()) {
    return (
      <UnavailableButton size="sm" variant="ghost" icon="check" reason={t('same.wait')}>
        {t('same.sentShort')}
      </UnavailableButton>
    )
  }
  return (
    <Button size="sm" variant="ghost" icon="help" loading={isBusy} onClick={() => void tell()}>
      {t('same.missing')}
    </Button>
  )
}
