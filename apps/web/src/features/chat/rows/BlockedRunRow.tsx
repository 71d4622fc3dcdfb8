import { Icon } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { MessageRowModel } from '../list/messageRows'
import { RowDividers } from './RowDividers'

interface BlockedRunRowProps {
  /** The first message of the run. */
  row: MessageRowModel
  count: number
  onShow: () => void
}

/** One line in the place of what blocked people wrote. */
export function BlockedRunRow({ row, count, onShow }: BlockedRunRowProps) {
  const { t } = useI18nNamespace('social')
  return (
    <>
      <RowDividers row={row} />
      <article className="qv-msg-blocked">
        <Icon name="block" size={16} />
        <span>{t('blocked.collapsed', { count })}</span>
        <button type="button" className="qv-link" onClick={onShow}>
          {t('blocked.show')}
        </button>
      </article>
    </>
  )
}
