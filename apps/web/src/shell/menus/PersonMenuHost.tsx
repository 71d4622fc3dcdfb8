import { Menu } from '@kelva/ui'
import { useEffect } from 'react'
import { canShow } from '../../core/frame/shellModules'
import { type ProfilePopoverTarget, useProfilePopoverStore } from '../../core/frame/shellStores'
import { useGatewayStore } from '../../core/realtime/store'
import { selectDisplayName } from '../../core/realtime/views'
import { useUserMenu } from './useUserMenu'

/** Answers a click on a person with their menu, for as long as no feature shows a card of them. */
export function PersonMenuHost() {
  const target = useProfilePopoverStore((state) => state.target)
  return target && !canShow('profile') && <PersonMenu key={target.userId} target={target} />
}

function PersonMenu({ target }: { target: ProfilePopoverTarget }) {
  const { userId, communityId, anchor, rect, side } = target
  const close = useProfilePopoverStore((state) => state.close)
  const name = useGatewayStore((state) => selectDisplayName(state, communityId, userId))
  const entries = useUserMenu()(userId, { communityId })
  const isEmpty = entries.length === 0
  useEffect(() => {
    if (isEmpty) close()
  }, [isEmpty, close])
  if (isEmpty || !rect) return null

  function leave() {
    close()
    if (anchor instanceof HTMLElement) anchor.focus({ preventScroll: true })
  }
  const { left, top, width, height } = rect
  return (
    <Menu items={entries} side={side} label={name} open onOpenChange={(open) => !open && leave()}>
      {/* Stands where the person was pressed: the list may scroll away under the menu. */}
      <span style={{ position: 'fixed', left, top, width, height, pointerEvents: 'none' }} />
    </Menu>
  )
}
