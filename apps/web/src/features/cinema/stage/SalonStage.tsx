import type { PlaybackStatus } from '@kelva/contract/cinema'
import { Button, joinClassNames } from '@kelva/ui'
import { useState } from 'react'
import { useIsFullscreen } from '../../../core/frame/fullscreen'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { PlaybackControls } from '../controls/PlaybackControls'
import { FilmFilePicker } from '../ownFiles/FilmFilePicker'
import { SameFilePanel } from '../ownFiles/SameFilePanel'
import type { SalonPlayer } from '../players/useSalonPlayer'
import { useSalonStore } from '../salonStore'
import { usePlaybackStatus } from '../usePlaybackStatus'
import { FloatingReactions } from './FloatingReactions'
import { IntermissionPanel } from './IntermissionPanel'
import { ScreenShareStage } from './ScreenShareStage'
import { BufferingWait, Caption, CommandCorner, Countdown, DuckNotice, Pill } from './StageNotices'
import { useIdle } from './useIdle'
import './stage.css'

/** The lobby asks for the file itself; on a phone the picture has no room for two panels. */
const HIDES_FILE_PANEL: ReadonlySet<PlaybackStatus> = new Set(['lobby', 'countdown', 'intermission'])

/** The picture with everything that is shown over it. */
export function SalonStage({ salonPlayer, title }: { salonPlayer: SalonPlayer; title: string }) {
  const { t } = useI18nNamespace('cinema')
  const { host, player, error, blocked, needsFile } = salonPlayer
  const status = usePlaybackStatus()
  const breakEndsAt = useSalonStore((state) => state.playback?.intermissionEndsAt ?? null)
  const isScreen = useSalonStore((state) => state.salon?.sourceType === 'screen')
  const { idle, wake } = useIdle()
  const isFullscreen = useIsFullscreen()

  return (
    <section
      id="cinema-stage"
      className={joinClassNames('cin-stage', idle && 'is-idle')}
      aria-label={t('stage.label', { title })}
      onPointerMove={wake}
      onPointerDown={wake}
      onFocus={wake}
      onKeyDown={wake}
    >
      <div ref={host} className="cin-player" />
      {isScreen && <ScreenShareStage />}
      <div className="cin-top">
        <div>
          <CommandCorner />
        </div>
        <div>
          <DuckNotice player={player} />
        </div>
      </div>
      <FloatingReactions />
      <div className="cin-centre">
        {status === 'intermission' && <IntermissionPanel endsAt={breakEndsAt} />}
        <Countdown />
        {needsFile && !HIDES_FILE_PANEL.has(status) && <MissingFile />}
        {blocked && <StartButton onStart={() => player?.play()} />}
        {error && <Pill live="alert">{t(`stage.error.${error}`)}</Pill>}
      </div>
      <div className="cin-foot">
        <BufferingWait />
        <Caption salonPlayer={salonPlayer} />
      </div>
      {/* The bar under the film cannot be reached in full screen. */}
      {isFullscreen && !player?.hasControls && (
        <div className="cin-over cin-hides">
          <PlaybackControls salonPlayer={salonPlayer} isOverFilm />
        </div>
      )}
    </section>
  )
}

/** Starts a film that the browser does not start by itself. */
function StartButton({ onStart }: { onStart: () => void }) {
  const { t } = useI18nNamespace('cinema')
  const [isPressed, setIsPressed] = useState(false)
  // The click may not count for the player's frame, whose own button is under this one.
  if (isPressed) return null
  const start = () => {
    setIsPressed(true)
    onStart()
  }
  return (
    <Button size="lg" icon="play" onClick={start}>
      {t('stage.unblock')}
    </Button>
  )
}

/** Everybody plays their own copy, and this person has not picked theirs. */
function MissingFile() {
  const { t } = useI18nNamespace('cinema')
  const salonId = useSalonStore((state) => state.salon?.id)
  const isOwner = useSalonStore((state) => state.me.owner)
  if (!salonId) return null
  return (
    <div className="cin-panel">
      {isOwner ? (
        <>
          <p>{t('stage.needsFile')}</p>
          <FilmFilePicker salonId={salonId} />
        </>
      ) : (
        <SameFilePanel salonId={salonId} />
      )}
    </div>
  )
}
