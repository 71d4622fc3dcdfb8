import type { PlaybackStatus } from '@kelva/contract/cinema'
import { IconButton, Tooltip } from '@kelva/ui'
import { useEffect, useRef } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useSalonStore } from '../salonStore'
import './controls.css'

interface PlayButtonProps {
  status: PlaybackStatus
  isRunning: boolean
  /** Absent for people who cannot control the film now. */
  onToggle?: () => void
}

/** Why nobody can play or pause now. */
const REASONS: Partial<Record<PlaybackStatus, string>> = {
  lobby: 'controls.notStarted',
  intermission: 'break.title',
  ended: 'gate.endedTitle',
}

/** If somebody else has just paused or started the film, a press within this time meant the same and is ignored. */
const REACTION_MS = 400

/** Plays or pauses for everybody. */
export function PlayButton({ status, isRunning, onToggle }: PlayButtonProps) {
  const { t } = useI18nNamespace('cinema')
  const isPair = useSalonStore((state) => state.memberCount <= 2)
  const together = t(isPair ? 'controls.bothStop' : 'controls.allStop')
  const hasRemote = useSalonStore((state) => state.me.remote)
  const reason = t((hasRemote || status === 'lobby' ? REASONS[status] : undefined) ?? 'controls.noRemote')
  const shown = useRef({ isRunning, since: Number.NEGATIVE_INFINITY })
  useEffect(() => {
    if (shown.current.isRunning !== isRunning) shown.current = { isRunning, since: performance.now() }
  }, [isRunning])
  const toggle = onToggle && (() => performance.now() - shown.current.since > REACTION_MS && onToggle())
  return (
    <Tooltip content={reason} disabled={!!onToggle}>
      <IconButton
        round
        size="lg"
        iconSize={20}
        icon={isRunning ? 'pause' : 'play'}
        label={t(isRunning ? 'controls.pause' : 'controls.play', { together })}
        nativeTitle={!!onToggle}
        aria-disabled={!onToggle || undefined}
        className="cin-play"
        onClick={toggle}
      />
    </Tooltip>
  )
}
