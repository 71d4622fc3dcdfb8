/*
 * Chooses and draws the control bar for the salon in the store: one for a watched screen, one for
 * an audience without the remote, and one for all other cases. The parent reads the store once and
 * hands the same values to whichever bar it picks. Presses leave as cinema commands and change
 * nothing here; the bar renders anew when the store's state does. The fullscreen button stands
 * beside each bar.
 */
import type { PlaybackStatus, Salon, SalonNote } from '@kelva/contract/cinema'
import { Button, Icon, IconButton, type IconName, useToast } from '@kelva/ui'
import { enterFullscreen, hasFullscreen, leaveFullscreen, useIsFullscreen } from '../../../core/frame/fullscreen'
import { useGatewayStore } from '../../../core/realtime/store'
import { timeCaseSuffix } from '../../../core/texts/caseEndings'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { SalonPlayer } from '../players/useSalonPlayer'
import { sendCinemaCommand } from '../salonFrames'
import { useSalonStore } from '../salonStore'
import { usePlaybackStatus } from '../usePlaybackStatus'
import { BreakButton } from './BreakButton'
import { FilmProgress } from './FilmProgress'
import { FilmVolumeControl } from './FilmVolumeControl'
import { PlayButton } from './PlayButton'
import { SubtitlesButton } from './SubtitlesButton'
import { TimeNotes } from './TimeNotes'
import './controls.css'

/** The element that fills the screen. */
const STAGE_ID = 'cinema-stage'

/** In these states nobody can play, pause or seek. */
const AT_REST: ReadonlySet<PlaybackStatus> = new Set(['lobby', 'intermission', 'ended'])

interface PlaybackControlsProps {
  salonPlayer: SalonPlayer
  /** Leaves out buttons that open something beside the film, or that make no sense in full screen. */
  isOverFilm?: boolean
}

/**
 * The bar under the film. People with the remote act for everybody: each press sends a command to the server, and the
 * player follows the server's state.
 */
export function PlaybackControls({ salonPlayer, isOverFilm = false }: PlaybackControlsProps) {
  const { t } = useI18nNamespace('cinema')
  const salon = useSalonStore((state) => state.salon)
  const hasRemote = useSalonStore((state) => state.me.remote)
  const isLoaded = useSalonStore((state) => state.playback !== null)
  const status = usePlaybackStatus()
  // Nothing is drawn before both the salon and its playback have arrived. The hooks stand above
  // this return, since they must run on each render.
  if (!salon || !isLoaded) return null
  const bar = {
    salon,
    status,
    isRunning: status === 'playing' || status === 'countdown',
    hasRemote,
    salonPlayer,
    isOverFilm,
  }
  // In other types of salon, a viewer without the remote still gets the full film bar, with its
  // controls unavailable. A screen source is checked before this, so its audience gets ScreenBar.
  const isAudience = salon.type === 'community' && !hasRemote
  return (
    <div role="group" aria-label={t('controls.label')} className="cin-controls">
      {salon.sourceType === 'screen' ? (
        <ScreenBar {...bar} />
      ) : isAudience ? (
        <AudienceBar {...bar} />
      ) : (
        <FilmBar {...bar} />
      )}
      <FullscreenButton />
    </div>
  )
}

interface BarProps {
  salon: Salon
  status: PlaybackStatus
  isRunning: boolean
  hasRemote: boolean
  salonPlayer: SalonPlayer
  /**
   * Only FilmBar reads this; the other two bars look the same over the film.
   */
  isOverFilm: boolean
}

/**
 * The player's own length wins over the one in the salon's record. The final 0 means unknown:
 * FilmProgress then shows dashes and takes no seeking.
 */
const durationOf = ({ salon, salonPlayer }: Pick<BarProps, 'salon' | 'salonPlayer'>) =>
  salonPlayer.durationMs ?? salon.durationMs ?? 0

function FilmBar(bar: BarProps) {
  const { salon, status, isRunning, hasRemote, salonPlayer, isOverFilm } = bar
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const durationMs = durationOf(bar)
  // Having the remote is not enough: in the lobby, during a break and after the end the handlers
  // are left out, which makes the button and the bar passive.
  const canControl = hasRemote && !AT_REST.has(status)
  const seek = (positionMs: number) => sendCinemaCommand(salon.id, 'seek', positionMs)

  function openNote({ mediaTsMs }: SalonNote) {
    // A note may lie behind the end of this copy: one at 5,400,000 ms in a film of 5,000,000 ms
    // seeks to 5,000,000. The length is above 0 here, as the notes are drawn only then.
    if (canControl) return seek(Math.min(durationMs, mediaTsMs))
    toast({
      id: 'cinema-note',
      tone: 'info',
      icon: 'clock',
      title: t('notes.noRemote', { time: formatPlaybackTime(mediaTsMs), sfx: timeCaseSuffix(mediaTsMs, 'loc') }),
    })
  }

  return (
    <>
      <PlayButton
        status={status}
        isRunning={isRunning}
        onToggle={canControl ? () => sendCinemaCommand(salon.id, isRunning ? 'pause' : 'play') : undefined}
      />
      <FilmProgress salonPlayer={salonPlayer} durationMs={durationMs} onSeek={canControl ? seek : undefined}>
        {durationMs > 0 && <TimeNotes durationMs={durationMs} onPick={openNote} />}
      </FilmProgress>
      <FilmVolumeControl />
      {!isOverFilm && (
        <>
          <SubtitlesButton salon={salon} />
          <BreakButton salonId={salon.id} status={status} hasRemote={hasRemote} />
        </>
      )}
    </>
  )
}

/** For the audience of a showing; its team has the remote. */
function AudienceBar(bar: BarProps) {
  const { salon, salonPlayer } = bar
  const { t } = useI18nNamespace('cinema')
  // Gives an empty result when the salon has no community or the community is not loaded; the line
  // then falls back to the general text about the missing remote.
  const community = useGatewayStore((state) => salon.communityId && state.communities[salon.communityId]?.name)
  return (
    <>
      <BarLine icon="lock">{community ? t('salon.remoteTeam', { community }) : t('controls.noRemote')}</BarLine>
      <FilmProgress salonPlayer={salonPlayer} durationMs={durationOf(bar)} />
      <FilmVolumeControl />
    </>
  )
}

/** For a film that plays on somebody's screen. Others can only ask for a pause, and the server passes that on. */
function ScreenBar({ salon, status, isRunning, hasRemote }: BarProps) {
  const { t } = useI18nNamespace('cinema')
  // With the remote but at rest, PlayButton stays visible without a handler and tells the reason.
  // Without the remote, the viewer gets the request button instead, which works only while the
  // film runs.
  const canControl = hasRemote && !AT_REST.has(status)
  // A countdown counts as running, so a press during it sends pause, not play.
  const toggle = () => sendCinemaCommand(salon.id, isRunning ? 'pause' : 'play')
  return (
    <>
      {hasRemote ? (
        <PlayButton status={status} isRunning={isRunning} onToggle={canControl ? toggle : undefined} />
      ) : (
        <Button
          variant="secondary"
          icon="pause"
          disabled={!isRunning}
          onClick={() => sendCinemaCommand(salon.id, 'pause')}
        >
          {t('screen.askPause')}
        </Button>
      )}
      <BarLine icon="screen-share">{t('screen.live', { name: salon.owner.displayName })}</BarLine>
      <FilmVolumeControl stream />
    </>
  )
}

const BarLine = ({ icon, children }: { icon: IconName; children: string }) => (
  <span className="cin-controls-line">
    <Icon name={icon} size={16} />
    {children}
  </span>
)

function FullscreenButton() {
  const { t } = useI18nNamespace('cinema')
  // Read before the early return below, because hooks must run in the same order on each render.
  const isFullscreen = useIsFullscreen()
  if (!hasFullscreen()) return null
  // The stage is drawn elsewhere, so it is looked up by its id at the press, not during rendering.
  // Whoever renames that id must change the constant too.
  const toggle = () => (isFullscreen ? leaveFullscreen() : enterFullscreen(document.getElementById(STAGE_ID)))
  return (
    <IconButton
      icon={isFullscreen ? 'minimize' : 'fullscreen'}
      label={t(isFullscreen ? 'controls.exitFullscreen' : 'controls.fullscreen')}
      onClick={() => void toggle()}
    />
  )
}
