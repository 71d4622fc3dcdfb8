import { IconButton, Tooltip } from '@kelva/ui'
import type { PlaybackStatus } from '../../../core/domain/cinema'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useSalonStore } from '../salonStore'

interface PlayButtonProps {
  status: PlaybackStatus
  isRunning: boolean
  /** Absent for those who cannot command the film now. */
  onToggle?: () => void
}

/** Plays or pauses for everybody. */
export function PlayButton({ status, isRunning, onToggle }: PlayButtonProps) {
  const { t } = useI18nNamespace('cinema')
  const isPair = useSalonStore((state) => state.memberCount <= 2)
  const together = t(isPair ? 'controls.bothStop' : 'controls.allStop')
  return (
    <Tooltip content={t(status === 'lobby' ? 'controls.notStarted' : 'controls.noRemote')} disabled={!!onToggle}>
      <IconButton
        round
        size="lg"
        iconSize={20}
        icon={isRunning ? 'pause' : 'play'}
        label={t(isRunning ? 'controls.pause' : 'controls.play', { together })}
        nativeTitle={!!onToggle}
        aria-disabled={!onToggle || undefined}
        className="cin-play"
        onClick={onToggle}
      />
    </Tooltip>
  )
}
