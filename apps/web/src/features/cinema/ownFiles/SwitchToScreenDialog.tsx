import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { cinemaApi } from '../api'
import { takeSalonView } from '../changeSalon'
import { useSalonStore } from '../salonStore'
import '../panels.css'
import './ownFiles.css'

const TOAST_ID = 'cinema-switched'

/** Asks the owner of a salon whose members play their own files whether to share the screen instead. */
export function SwitchToScreenDialog() {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const salonId = useSalonStore((state) => state.salon?.id)
  const isOpen = useSalonStore((state) => state.switchAsk)
  const askSwitch = useSalonStore((state) => state.askSwitch)

  // The dialog disappears with the answer, since the salon then has no files any more; the notice is shown anyway.
  async function turnToScreen(id: Snowflake) {
    takeSalonView(await cinemaApi.toScreen(id))
    toast({
      id: TOAST_ID,
      tone: 'success',
      icon: 'screen-share',
      title: t('same.switched'),
      sub: t('same.switchedSub'),
    })
  }

  return (
    salonId &&
    isOpen && (
      <AsyncConfirmDialog
        onClose={() => askSwitch(false)}
        title={t('same.switchTitle')}
        description={t('same.switchBody')}
        confirmLabel={t('same.switchConfirm')}
        errorText={t('same.switchFailed')}
        onConfirm={() => turnToScreen(salonId)}
      >
        <p className="cin-note">{t('open.screenDrm')}</p>
      </AsyncConfirmDialog>
    )
  )
}
