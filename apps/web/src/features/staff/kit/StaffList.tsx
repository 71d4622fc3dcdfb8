import type { StaffPage } from '@kelva/contract/staff/governance'
import type { InfiniteData } from '@tanstack/react-query'
import type { ComponentProps, ReactNode } from 'react'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import { useStaffErrorText } from './errorText'
import { useStaffI18n } from './texts'
import './staffKit.css'

interface Read<Data> {
  data: Data | undefined
  error: unknown
  refetch: () => unknown
}

interface StaffDataProps<Data> {
  query: Read<Data>
  /** The number of rows in the placeholder. */
  rows?: number
  avatars?: boolean
  /** For current numbers and states: after a failed request, old ones must not look like the present. */
  live?: boolean
  children: (data: Data) => ReactNode
}

/**
 * The loaded data of a section. It stays when a later request fails: the error is shown above it, and open dialogs and
 * typed texts are kept.
 */
export function StaffData<Data>({ query, rows, avatars, live = false, children }: StaffDataProps<Data>) {
  const { data, error, refetch } = query
  const errorText = useStaffErrorText()
  if (data === undefined && !error) return <SettingsSkeleton rows={rows} avatars={avatars} />
  return (
    <>
      {Boolean(error) && <LoadErrorCallout error={error} onRetry={refetch} errorText={errorText} />}
      {data !== undefined && !(live && error) && children(data)}
    </>
  )
}

interface StaffListProps<Page extends StaffPage<unknown>>
  extends Omit<StaffDataProps<never>, 'query' | 'live' | 'children'> {
  query: Read<InfiniteData<Page>> & ComponentProps<typeof LoadMore>['query']
  empty: ReactNode
  children: (items: Page['items']) => ReactNode
}

/** A list with pages; a button loads the next one. */
export function StaffList<Page extends StaffPage<unknown>>({
  query,
  rows = 3,
  avatars = true,
  empty,
  children,
}: StaffListProps<Page>) {
  const { t } = useStaffI18n()
  const errorText = useStaffErrorText()
  // The error of a next page is shown at the end of the list, where the user requested it.
  const whole = query.isFetchNextPageError ? { ...query, error: null } : query
  return (
    <StaffData query={whole} rows={rows} avatars={avatars}>
      {({ pages }) => {
        const items = pages.flatMap((page) => page.items) as Page['items']
        return (
          <div className="staff-list">
            {items.length > 0 ? children(items) : empty}
            <LoadMore byPress query={query} label={t('actions.more')} errorText={errorText} />
          </div>
        )
      }}
    </StaffData>
  )
}
