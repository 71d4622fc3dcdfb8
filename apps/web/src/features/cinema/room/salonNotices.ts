/*
 * Turns each kind of notice into a toast, some with an action that answers it. It is a plain
 * function without hooks: it reads the salon store at the moment of the call and gets the
 * translator, the toast and the request runner from its caller.
 */
import type { ToastApi } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { isPhoneApp } from '../../../core/host/config'
import { locativeSuffix } from '../../../core/texts/caseEndings'
import type { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import type { CinemaNotice } from '../salonFrames'
import { useSalonStore } from '../salonStore'

/** Notices that ask a question stay longer. */
export const ASKING_TOAST_MS = 15_000
/** A break is suggested after this many minutes when the server names none. */
const BREAK_AFTER_MIN = 60

interface Teller extends Pick<ToastApi, 'toast'> {
  t: TFunction
  /** Runs the request of a notice's answer. */
  run: ReturnType<typeof useAction>['run']
}

/** Shows a notice from another member or the server. */
export function showSalonNotice({ kind, from, fromId, minutes }: CinemaNotice, { t, toast, run }: Teller): void {
  const { salon, markNoCopy, askSwitch } = useSalonStore.getState()
  const name = from ?? t('notice.someone')
  switch (kind) {
    case 'no_copy': {
      // Without a sender's id the toast still appears, but nobody is marked as lacking the film.
      if (fromId) markNoCopy(fromId)
      // Only a salon that plays local files can switch, and neither a showing nor the phone app is
      // offered it.
      const canSwitch = !isPhoneApp && salon?.sourceType === 'local_file' && salon.type !== 'community'
      toast({
        id: `cinema-no-copy-${fromId ?? ''}`,
        tone: 'warning',
        icon: 'file',
        duration: ASKING_TOAST_MS,
        title: t('same.noCopyTitle', { name, sfx: locativeSuffix(name) }),
        ...(canSwitch && {
          sub: t('same.noCopySub'),
          action: { label: t('same.toScreenShort'), onClick: () => askSwitch(true) },
        }),
      })
      break
    }
    case 'nudge':
      toast({ id: 'cinema-nudged', tone: 'info', icon: 'bell', title: t('nudge.title', { name }), sub: t('nudge.sub') })
      break
    case 'intermission_suggest':
      // Only a missing number of minutes becomes 60; a 0 from the server would be shown as 0.
      toast({
        id: 'cinema-break-suggest',
        tone: 'info',
        icon: 'clock',
        duration: ASKING_TOAST_MS,
        title: t('break.suggestTitle'),
        sub: t('break.suggestSub', { count: minutes ?? BREAK_AFTER_MIN }),
        action: {
          label: t('controls.intermission'),
          // Uses the salon from when the notice came; if there was none, a click does nothing.
          onClick: () => salon && void run(() => cinemaApi.intermission(salon.id, 'start')),
        },
      })
      break
  }
}
