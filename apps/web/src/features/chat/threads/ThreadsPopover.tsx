/*
 * Opens a channel's thread list from a button and leads on to a chosen or newly created thread.
 * The list and the creation dialog are siblings that take turns: asking for a new thread closes
 * the first and opens the second. Permissions are read from the realtime store and decide which
 * kinds of thread are offered. Picking a row and creating a thread both end in openThread, which
 * navigates.
 */
import { hasPermission, permissionMask } from '@kelva/contract/permissions'
import type { ChannelType, Snowflake, Thread } from '@kelva/contract/records'
import { ResponsivePopover } from '@kelva/ui'
import { type ReactElement, useState } from 'react'
import { useNavigate } from 'react-router'
import { openingThread, threadPath } from '../../../core/communities/threadPath'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { selectChannelPermissions } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { writeNextIn } from '../composer/openingFocus'
import { CreateThreadDialog, ThreadsPanel } from './lazyThreads'
import { ThreadListSkeleton } from './ThreadListSkeleton'
import type { ThreadTab } from './ThreadsPanel'
import { useThreadStore } from './threadStore'

const STARTING_PUBLIC = permissionMask('CREATE_PUBLIC_THREADS', 'READ_MESSAGE_HISTORY')
const STARTING_PRIVATE = permissionMask('CREATE_PRIVATE_THREADS', 'READ_MESSAGE_HISTORY')

interface ThreadsPopoverProps {
  /** The channel whose threads are listed. */
  parentId: Snowflake
  communityId: Snowflake
  channelType: ChannelType
  /** The button that opens the list. */
  trigger: ReactElement
}

/** The threads of a channel: finding them and starting new ones. */
export function ThreadsPopover({ parentId, communityId, channelType, trigger }: ThreadsPopoverProps) {
  const { t } = useI18nNamespace('threads')
  const navigate = useNavigate()
  const isShown = useIsShown()
  const [open, setOpen] = useState(false)
  // The tab and the filter are held here, outside the popover's content, so they are unchanged
  // when the list is opened again.
  const [tab, setTab] = useState<ThreadTab>('active')
  const [filter, setFilter] = useState('')
  const [isCreating, setIsCreating] = useState(false)

  const mask = useGatewayStore((state) => selectChannelPermissions(state, parentId))
  const mayStartPublic = hasPermission(mask, STARTING_PUBLIC)
  // Private threads are offered in channels of type TEXT only, whatever the permissions say.
  const mayStartPrivate = channelType === 'TEXT' && hasPermission(mask, STARTING_PRIVATE)

  function openThread({ id }: Thread) {
    setOpen(false)
    void navigate(threadPath(communityId, parentId, id), openingThread(parentId))
  }

  return (
    <>
      <ResponsivePopover
        trigger={trigger}
        open={open}
        onOpenChange={setOpen}
        side="bottom"
        align="end"
        label={t('popover.title')}
      >
        <ThreadsPanel
          parentId={parentId}
          tab={tab}
          onTabChange={setTab}
          filter={filter}
          onFilterChange={setFilter}
          mayStartPublic={mayStartPublic}
          onCreate={
            mayStartPublic || mayStartPrivate
              ? () => {
                  setOpen(false)
                  setIsCreating(true)
                }
              : undefined
          }
          onOpen={openThread}
          placeholder={<ThreadListSkeleton />}
        />
      </ResponsivePopover>
      <CreateThreadDialog
        open={isCreating}
        onOpenChange={setIsCreating}
        allowPrivate={mayStartPrivate}
        onSubmit={async ({ name, private: isPrivate }) => {
          // Someone who may start only private threads gets one even if the form reports `private`
          // as false.
          const type = isPrivate || !mayStartPublic ? 'private' : 'public'
          // A failed request rejects here, so nothing is opened and the error passes to the dialog
          // through the returned promise.
          const thread = await useThreadStore.getState().start(parentId, { name, type })
          // The request takes time, so this is asked after the answer. If the view is gone by
          // then, the thread stays in the store but the user is not moved to it.
          if (!isShown()) return
          // Comes before the navigation, so that it is already in effect when the thread's view
          // renders.
          writeNextIn(thread.id)
          openThread(thread)
        }}
      />
    </>
  )
}
