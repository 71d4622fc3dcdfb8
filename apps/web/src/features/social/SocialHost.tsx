import { useEffect, useRef } from 'react'
import { useLocation } from 'react-router'
import { useGroupDmPickerStore, useProfilePopoverStore, useUserDialogStore } from '../../core/frame/shellStores'
import { queryClient } from '../../core/server/queryClient'
import { installProfileCacheSync } from '../profiles'
import { GroupDmPicker } from './GroupDmPicker'
import { MemberRolesDialog } from './MemberRolesDialog'
import { ProfilePopover } from './ProfilePopover'
import { BlockUserDialog, RemoveFriendDialog, UserNoteDialog } from './userDialogs'

const USER_DIALOGS = { block: BlockUserDialog, 'remove-friend': RemoveFriendDialog, note: UserNoteDialog }

/** Shows the cards of people and the dialogs about them, which any screen can open. */
export function SocialHost() {
  const { mode, close: closePicker } = useGroupDmPickerStore()
  const { dialog, close: closeDialog } = useUserDialogStore()
  useEffect(() => installProfileCacheSync(queryClient), [])
  useClosingProfile()
  const UserDialog = dialog && dialog.kind !== 'roles' && USER_DIALOGS[dialog.kind]
  return (
    <>
      <ProfilePopover />
      {mode && (
        // A new request opens a new picker, without the earlier selection.
        <GroupDmPicker key={JSON.stringify(mode)} mode={mode} onClose={closePicker} />
      )}
      {UserDialog && <UserDialog key={dialog.userId} userId={dialog.userId} onClose={closeDialog} />}
      {dialog?.kind === 'roles' && <MemberRolesDialog key={dialog.userId} {...dialog} onClose={closeDialog} />}
    </>
  )
}

/** Closes the card and its dialogs when the page changes. */
function useClosingProfile() {
  const { pathname } = useLocation()
  const shownOn = useRef(pathname)
  useEffect(() => {
    const { target, close } = useProfilePopoverStore.getState()
    // A click from the time before this host was loaded still counts, if its element is still visible.
    if (shownOn.current !== pathname || !target?.anchor?.isConnected) close()
    shownOn.current = pathname
  }, [pathname])
}
