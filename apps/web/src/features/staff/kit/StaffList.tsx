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
  /** Of the outline that stands in until the first answer. */
  rows?: number
  avatars?: boolean
  /** Of numbers and states as they are now: an older answer under a failed read would pass for the present. */
  live?: boolean
  children: (data: Data) => ReactNode
}

/**
 * What a section has read. Once there, it stays: a later read that fails is told above it, and takes no open dialog and
 * nothing typed away.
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

/** A list that comes in pages, the next one at a press. */
export function StaffList<Page extends StaffPage<unknown>>({
  query,
  rows = 3,
  avatars = true,
  empty,
  children,
}: StaffListProps<Page>) {
  const { t } = useStaffI18n()
  const errorText = useStaffErrorText()
  // Whoever asked for more is at the end of the list, and reads there why none came.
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
