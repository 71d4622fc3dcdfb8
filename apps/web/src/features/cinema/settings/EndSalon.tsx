/*
 * Lets the owner end the salon after a confirmation. The button opens the dialog, and its confirm
 * runs end(), which calls the server, closes the settings and then goes to the salon's channel. A
 * salon that is already gone counts as ended.
 */
import type { Salon } from '@kelva/contract/cinema'
import { Button } from '@kelva/ui'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { cinemaApi } from '../api'
import { channelPath } from '../channelPath'
import { useSalonStore } from '../salonStore'

/** Closes the salon for everybody and leads back to its chat. */
export function EndSalon({ salon, onClose }: { salon: Salon; onClose: () => void }) {
  const { t } = useI18nNamespace('cinema')
  const navigate = useNavigate()
  const [isAsking, setIsAsking] = useState(false)

  async function end() {
    try {
      await cinemaApi.end(salon.id)
    } catch (error) {
      // Somebody has closed it already from another device.
      const isGone = error instanceof ApiError && (error.status === 404 || error.status === 410)
      // Other failures, such as status 0 when the network is down, go on to the dialog. The
      // settings stay open and confirming can be tried again.
      if (!isGone) throw error
    }
    // Reached after success and after a 404 or 410 alike.
    onClose()
    // Unless this person has gone elsewhere meanwhile.
    if (useSalonStore.getState().salon?.id === salon.id) navigate(channelPath(salon))
  }

  return (
    <>
      <Button variant="danger-ghost" icon="close" className="cin-settings-end" onClick={() => setIsAsking(true)}>
        {t('settings.end')}
      </Button>
      {isAsking && (
        <AsyncConfirmDialog
          destructive
          title={t('settings.endTitle')}
          description={t('settings.endBody')}
          confirmLabel={t('settings.endConfirm')}
          errorText={t('settings.failed')}
          onConfirm={end}
          onClose={() => setIsAsking(false)}
        />
      )}
    </>
  )
}
