import { EmptyState, Icon } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { ApiError } from '../../../core/server/api'
import { StaffData, useStaffI18n } from '../kit'
import './directory.css'

interface StaffRecordProps<Data> {
  /** The page of the list. */
  listPath: string
  query: { data: Data | undefined; error: unknown; refetch: () => unknown }
  /** Shown when the record does not exist. */
  notFound: string
  avatars?: boolean
  children: (data: Data) => ReactNode
}

/** The page of one account or community, with a link back to its list. */
export function StaffRecord<Data>({ listPath, query, notFound, avatars, children }: StaffRecordProps<Data>) {
  const { t } = useStaffI18n()
  const isMissing = query.error instanceof ApiError && query.error.status === 404
  return (
    <>
      <div>
        <Link to={listPath} className="qv-btn qv-btn--ghost qv-btn--sm staff-record-back">
          <Icon name="back" size={16} />
          {t('actions.back')}
        </Link>
      </div>
      {isMissing ? (
        <EmptyState kind="not-found" headingLevel={1} title={notFound} description={null} />
      ) : (
        <StaffData query={query} rows={6} avatars={avatars}>
          {children}
        </StaffData>
      )}
    </>
  )
}
