import { IconButton } from '@kelva/ui'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { OpenSalonTarget } from '../open/salonPlan'
import { useChannelSalon } from './useChannelSalon'

const OpenSalonModal = lazyComponent(
  () => import('../open/OpenSalonModal').then((module) => module.OpenSalonModal),
  ['cinema'],
)

export interface CinemaHeaderButtonProps {
  /** Where a new salon would open. */
  target: OpenSalonTarget
  canOpen?: boolean
}

/** Leads to the salon that runs here, or opens one. */
export function CinemaHeaderButton({ target, canOpen = true }: CinemaHeaderButtonProps) {
  const { t } = useI18nNamespace('cinema')
  const navigate = useNavigate()
  const salon = useChannelSalon(target.channelId)
  const [isOpening, setIsOpening] = useState(false)
  // An open dialog stays while somebody else opens a salon: submitting it leads there.
  if (!salon && !canOpen && !isOpening) return null
  return (
    <>
      <IconButton
        icon="film"
        label={t(salon ? 'entry.goTo' : 'entry.open')}
        active={salon !== null}
        onClick={() => (salon ? void navigate(`/cinema/${salon.id}`) : setIsOpening(true))}
      />
      {isOpening && <OpenSalonModal target={target} open onOpenChange={setIsOpening} />}
    </>
  )
}
