import { useToast } from '@kelva/ui'
import { Suspense, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { applyServiceWorkerUpdate, useServiceWorkerUpdateStore } from '../host/serviceWorker'

/** Offers a new version on every screen, once one waits. */
export function PwaUpdateToastHost() {
  const isWaiting = useServiceWorkerUpdateStore((state) => state.waiting !== null)
  return isWaiting ? (
    <Suspense>
      <PwaUpdateToast />
    </Suspense>
  ) : null
}

export function PwaUpdateToast() {
  const { t } = useTranslation('mobile')
  const { toast } = useToast()
  const title = t('pwa.updateTitle')
  const sub = t('pwa.updateBody')
  const label = t('pwa.reload')
  useEffect(() => {
    // The identifier makes a translated toast replace the shown one.
    toast({
      id: 'pwa-update',
      tone: 'info',
      title,
      sub,
      duration: 0,
      action: { label, onClick: () => applyServiceWorkerUpdate() },
    })
  }, [toast, title, sub, label])
  return null
}
