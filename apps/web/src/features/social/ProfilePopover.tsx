import { type LayerAnchor, Sheet, usedKeyboardLast, useLayerKit, useMobileLayout } from '@kelva/ui'
import { useRef } from 'react'
import { type ProfilePopoverTarget, useProfilePopoverStore } from '../../core/frame/shellStores'
import { useI18nNamespace } from '../../core/texts/i18n'
import { ProfilePopoverCard } from './ProfilePopoverCard'

const GAP_PX = 10
const EDGE_PX = 12

/** The card of the clicked person, beside the click, or in a sheet on phones. */
export function ProfilePopover() {
  const { t } = useI18nNamespace('social')
  const isMobile = useMobileLayout()
  const { target, close } = useProfilePopoverStore()
  const isOpen = target !== null
  const kit = useLayerKit(isOpen && !isMobile, close)
  const onOpenChange = (open: boolean) => !open && close()

  const shown = useRef<ProfilePopoverTarget | null>(null)
  // While the layer closes, it still shows its content and measures its anchor.
  if (target) shown.current = target
  const place = useRef<LayerAnchor>({
    getBoundingClientRect() {
      const { anchor, rect } = shown.current ?? {}
      return anchor?.isConnected ? anchor.getBoundingClientRect() : (rect ?? new DOMRect())
    },
    get contextElement() {
      const anchor = shown.current?.anchor
      return anchor?.isConnected ? anchor : undefined
    },
  })

  const person = shown.current
  if (!person) return null
  const card = <ProfilePopoverCard key={`${person.userId}:${person.communityId}`} target={person} onClose={close} />
  // After a click the focus stays where it is; keyboard users need it in the card.
  const initialFocus = usedKeyboardLast() ? 'content' : 'none'
  if (isMobile) {
    return (
      <Sheet
        open={isOpen}
        onOpenChange={onOpenChange}
        title={t('card.label')}
        hideTitle
        hideClose
        initialFocus={initialFocus}
        bodyClassName="social-card-sheet"
      >
        {card}
      </Sheet>
    )
  }
  return (
    kit && (
      <kit.PopoverLayer
        // The key opens a new layer for each person, since a layer measures its anchor only at its opening.
        key={person.userId}
        open={isOpen}
        onOpenChange={onOpenChange}
        trigger={place}
        side={person.side}
        sideOffset={GAP_PX}
        collisionPadding={EDGE_PX}
        label={t('card.label')}
        initialFocus={initialFocus}
        className="social-card-layer"
      >
        {card}
      </kit.PopoverLayer>
    )
  )
}
