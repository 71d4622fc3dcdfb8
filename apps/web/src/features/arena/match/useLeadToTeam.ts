import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useCallback, useEffect } from 'react'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { useDirtyStore } from '../../../shell/parts/unsaved'
import { useArenaText } from '../arenaText'
import { isLeadingTab } from '../leadingTab'
import { useEnterTeamRoom } from '../useEnterTeamRoom'

/** Whether leaving the page would cost what somebody has written in a dialog or in the settings. */
const isFormOpen = () =>
  useDirtyStore.getState().dirty ||
  document.querySelector('[role="dialog"][data-state="open"] :is(input, textarea, [contenteditable="true"])') !== null

const TOAST_ID = 'arena-team'

/** Takes the user to a complete team, in one tab. While they fill in a form, a notice offers the way instead. */
export function useLeadToTeam(): (sessionId: Snowflake) => Promise<void> {
  const enterRoom = useEnterTeamRoom()
  const { t } = useArenaText()
  const { toast, dismiss } = useToast()
  // The notice must not stay for somebody else who signs in here.
  useEffect(() => () => dismiss(TOAST_ID), [dismiss])
  return useCallback(
    async (sessionId: Snowflake) => {
      if (!(await isLeadingTab(sessionId))) return
      if (!isFormOpen()) return enterRoom(sessionId)
      await ensureNamespaces(['arena'])
      const action = { label: t('toast.goRoom'), onClick: () => enterRoom(sessionId) }
      const title = t('toast.acceptedSub')
      toast({ id: TOAST_ID, tone: 'success', icon: 'gamepad', title, action, duration: 0 })
    },
    [enterRoom, t, toast],
  )
}
