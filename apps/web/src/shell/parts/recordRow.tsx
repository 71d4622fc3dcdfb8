import { Icon } from '@kelva/ui'
import { type ComponentType, memo } from 'react'
import { ErrorBoundary } from '../../core/frame/ErrorBoundary'
import { useI18nNamespace } from '../../core/texts/i18n'
import './recordRow.css'

/** The limit for a cell in browsers. */
const MOST_COLUMNS = 1000

type RowTag = 'div' | 'li' | 'tr'

/**
 * A row or a card of a list, rendered again only when one of its props changes. If its record cannot be rendered, only
 * its own place shows an error, and the list stays.
 */
export function recordRow<Props extends object>(Row: ComponentType<Props>, tag: RowTag = 'div') {
  return memo(function RecordRow(props: Props) {
    return (
      <ErrorBoundary drawnFrom={props} instead={<Undrawable tag={tag} />}>
        <Row {...props} />
      </ErrorBoundary>
    )
  })
}

function Undrawable({ tag: Tag }: { tag: RowTag }) {
  const { t } = useI18nNamespace('common')
  const text = (
    <div className="record-undrawable qv-t-sm">
      <Icon name="warning" size={16} />
      {t('errors.record')}
    </div>
  )
  // Tables may have any number of columns; the browser takes those that there are.
  return <Tag>{Tag === 'tr' ? <td colSpan={MOST_COLUMNS}>{text}</td> : text}</Tag>
}
