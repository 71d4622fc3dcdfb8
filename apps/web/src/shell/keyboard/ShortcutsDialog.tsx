import { Modal } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useShortcutsDialogStore } from '../../core/frame/shellStores'
import { ShortcutList } from './ShortcutList'

/** The list of shortcuts, which every page can open. */
export function ShortcutsDialog() {
  const { t } = useTranslation('shell')
  const { open, setOpen } = useShortcutsDialogStore()
  return (
    <Modal open={open} onOpenChange={setOpen} title={t('shortcuts.title')}>
      <ShortcutList />
    </Modal>
  )
}
