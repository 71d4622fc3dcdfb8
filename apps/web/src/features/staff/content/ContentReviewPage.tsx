/*
 * Switches between the content search and the tab for private access. The address holds the chosen
 * tab and an optional message id, so a reload keeps both. From a search result the user can move
 * to the private tab with the message already filled in.
 */
import { Segmented } from '@kelva/ui'
import { useSearchParams } from 'react-router'
import { StaffSectionHeader, useStaffI18n, useStaffPermission } from '../kit'
import { ContentSearchTab } from './ContentSearchTab'
import { PrivateContentTab } from './PrivateContentTab'
import './content.css'

const TABS = ['search', 'private'] as const
type Tab = (typeof TABS)[number]

/** Public content, which the staff can search; and the access to private conversations, which needs two people. */
export function ContentReviewPage() {
  const { t } = useStaffI18n()
  const mayAskAccess = useStaffPermission('content.private')
  const [params, setParams] = useSearchParams()
  // Without the permission, an address with tab=private still gives the search.
  const tab: Tab = mayAskAccess && params.get('tab') === 'private' ? 'private' : 'search'
  // Replaces all parameters without a new history entry: open('private', '42') gives tab=private
  // and message=42, and going back to the search removes both.
  const open = (next: Tab, message?: string) =>
    setParams(next === 'search' ? {} : { tab: next, ...(message && { message }) }, { replace: true })
  return (
    <>
      <StaffSectionHeader
        title={t('sections.content')}
        description={t('content.lead')}
        actions={
          mayAskAccess && (
            <Segmented
              label={t('content.tabs')}
              value={tab}
              options={TABS.map((value) => ({ value, label: t(`content.tab.${value}`) }))}
              onValueChange={(next) => open(next)}
            />
          )
        }
      />
      {tab === 'search' ? (
        <ContentSearchTab onAskAccess={mayAskAccess ? (messageId) => open('private', messageId) : undefined} />
      ) : (
        <PrivateContentTab initialMessageId={params.get('message') ?? ''} />
      )}
    </>
  )
}
