import { IconButton, useToast } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { timeCaseSuffix } from '../../../core/texts/caseEndings'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { MediaStamp } from '../../chat'
import { type SalonPlayer, useFilmPosition } from '../players/useSalonPlayer'
import { sendCinemaCommand } from '../salonFrames'
import { useSalonStore } from '../salonStore'

/** Lets messages carry the time of the film at which they were written, and leads back to it. */
export function useFilmStamp(salonPlayer: SalonPlayer): MediaStamp {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const [isOn, setIsOn] = useState(false)

  return useMemo(() => {
    // A shared screen has no time of its own.
    const canStamp = salonPlayer.player !== null
    return {
      tool: canStamp && (
        <IconButton
          icon="film"
          active={isOn}
          label={t(isOn ? 'notes.toolOff' : 'notes.toolOn')}
          onClick={() => setIsOn(!isOn)}
        />
      ),
      notice: canStamp && isOn && <StampNotice salonPlayer={salonPlayer} />,
      takeStamp() {
        if (!canStamp || !isOn) return undefined
        setIsOn(false)
        return Math.round(salonPlayer.positionNow())
      },
      openStamp(ms) {
        const { salon, me } = useSalonStore.getState()
        if (salon && me.remote) {
          sendCinemaCommand(salon.id, 'seek', ms)
          return
        }
        const title = t('notes.noRemote', { time: formatPlaybackTime(ms), sfx: timeCaseSuffix(ms, 'loc') })
        toast({ id: 'cinema-note', tone: 'info', icon: 'clock', title })
      },
    }
  }, [salonPlayer, isOn, t, toast])
}

/** Renders with the film, so that the chat around it does not. */
function StampNotice({ salonPlayer }: { salonPlayer: SalonPlayer }) {
  const { t } = useI18nNamespace('cinema')
  return t('notes.notice', { time: formatPlaybackTime(useFilmPosition(salonPlayer)) })
}
