/** A salon's film on this page, from the choice of its player to its end. Independent of React. */

import { CINEMA_LIMITS, type Salon } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import type { StoreApi } from 'zustand'
import { onEvents } from '../../../core/gateway/gateway'
import { type CinemaConfig, loadCinemaConfig } from '../cinemaConfig'
import { cinemaClock } from '../clock'
import { PlaybackSync } from '../playback/playbackSync'
import { reportReadiness } from '../reportReadiness'
import { sendBufferingState, sendCinemaCommand } from '../salonFrames'
import { useSalonStore } from '../salonStore'
import { FilePlayer } from './filePlayer'
import type { FilmPlayer, PlayerErrorCode, PlayerEvents } from './filmPlayer'
import { type FilmReadings, NO_READINGS } from './filmReadings'
import { TestFilmPlayer } from './testFilmPlayer'
import { YouTubeFramePlayer } from './youtubeFramePlayer'

const { driftCheckMs, maxDurationMs } = CINEMA_LIMITS
const POSITION_REFRESH_MS = 250
const TEST_FILM_MS = 600_000
/** The server accepts two commands a second, but a drag along the site's own bar causes three at once. */
const COMMAND_PACE_MS = 600

export interface FilmState {
  player: FilmPlayer | null
  error: PlayerErrorCode | 'live' | null
  blocked: boolean
  /** The length of the film, as the player reports it. */
  durationMs: number | null
}

export const NO_FILM: FilmState = { player: null, error: null, blocked: false, durationMs: null }

export interface FilmSource {
  type: 'youtube' | 'local_file'
  /** The video's identifier, or the address of the file. */
  ref: string
}

interface FilmOptions {
  salonId: Snowflake
  source: FilmSource
  title: string
  host: HTMLElement
  readings: StoreApi<FilmReadings>
  publish: (change: Partial<FilmState>) => void
}

const openSalon = (salonId: Snowflake): Salon | null => {
  const { salon } = useSalonStore.getState()
  return salon?.id === salonId ? salon : null
}

/** Returns the function that closes the film. */
export function openFilm({ salonId, source, title, host, readings, publish }: FilmOptions): () => void {
  let isClosed = false
  let nextCommandAt = 0
  let close = () => {}

  const show = (createPlayer: (events: PlayerEvents) => FilmPlayer) => {
    const player = createPlayer(playerEvents())
    player.mount(host)
    const sync = keepInStep(salonId, player, readings)
    publish({ player, error: null })
    close = () => {
      sync.stop()
      player.destroy()
    }

    function playerEvents(): PlayerEvents {
      const whileOpen =
        <Args extends unknown[]>(take: (...args: Args) => void) =>
        (...args: Args) => {
          if (!isClosed) take(...args)
        }
      return {
        onReady: whileOpen(({ durationMs, live }) => {
          if (live) return publish({ error: 'live' })
          publish({ durationMs })
          sync.follow(openSalon(salonId)?.durationMs ?? durationMs)
          if (source.type === 'youtube') reportFilm(salonId, durationMs)
        }),
        onError: whileOpen((error) => publish({ error })),
        onBlocked: whileOpen((blocked) => publish({ blocked })),
        onUserAction: whileOpen((action) => {
          if (!useSalonStore.getState().me.remote) return
          const now = performance.now()
          const at = Math.max(now, nextCommandAt)
          nextCommandAt = at + COMMAND_PACE_MS
          const send = () =>
            sendCinemaCommand(salonId, action.type, action.type === 'seek' ? action.positionMs : undefined)
          if (at === now) send()
          else setTimeout(whileOpen(send), at - now)
        }),
      }
    }
  }

  const showVideo = async () => {
    const config = await loadCinemaConfig().catch(() => null)
    if (isClosed) return
    if (!config) {
      publish({ error: 'unknown' })
      close = onEvents({
        READY() {
          close()
          void showVideo()
        },
      })
      return
    }
    reportReadiness(salonId, { readyState: 'loading' })
    show((events) => createVideoPlayer(config, events))
  }

  const createVideoPlayer = ({ youtube, playerUrl }: CinemaConfig, events: PlayerEvents) =>
    youtube === 'fake'
      ? new TestFilmPlayer(openSalon(salonId)?.durationMs ?? TEST_FILM_MS, events)
      : new YouTubeFramePlayer(playerUrl, source.ref, events, title)

  if (source.type === 'youtube') void showVideo()
  else show((events) => new FilePlayer(source.ref, events, title))

  return () => {
    isClosed = true
    close()
    readings.setState(NO_READINGS)
    publish(NO_FILM)
  }
}

/** The owner's player is the first to know the length of the film. */
function reportFilm(salonId: Snowflake, durationMs: number | null): void {
  const isUnknown = useSalonStore.getState().me.owner && openSalon(salonId)?.durationMs === null
  reportReadiness(salonId, {
    readyState: 'ready',
    ...(isUnknown && durationMs !== null && { durationMs: Math.min(durationMs, maxDurationMs) }),
  })
}

/** Lets the player follow the salon's playback, and publishes its position. */
function keepInStep(salonId: Snowflake, player: FilmPlayer, readings: StoreApi<FilmReadings>) {
  const sync = new PlaybackSync(player, {
    serverNow: () => cinemaClock.serverNow(),
    schedule: (callback, delayMs) => {
      const timer = setTimeout(callback, Math.max(0, delayMs))
      return () => clearTimeout(timer)
    },
    onBuffering: (buffering) => sendBufferingState(salonId, buffering),
  })
  const readPosition = () => readings.setState({ positionMs: player.positionMs() })
  const tick = () => {
    sync.tick()
    readings.setState({ driftMs: sync.driftMs, buffering: sync.buffering })
  }

  sync.setDuration(openSalon(salonId)?.durationMs ?? player.durationMs())
  const { playback } = useSalonStore.getState()
  if (playback?.salonId === salonId) sync.onState(playback)
  const unfollow = useSalonStore.subscribe(({ salon, playback: current }, before) => {
    if (salon?.id !== salonId) return
    if (salon.durationMs && salon.durationMs !== before.salon?.durationMs) sync.setDuration(salon.durationMs)
    if (current && current !== before.playback) sync.onState(current)
  })
  // Reports are lost while the connection is down, and everybody would wait for a film that has long loaded.
  const tellBuffering = () => sendBufferingState(salonId, sync.buffering)
  const unfollowConnection = onEvents({ READY: tellBuffering, RESUMED: tellBuffering })
  const timers = [setInterval(tick, driftCheckMs), setInterval(readPosition, POSITION_REFRESH_MS)]

  return {
    follow: (durationMs: number | null) => {
      sync.setDuration(durationMs)
      sync.follow()
    },
    stop: () => {
      unfollow()
      unfollowConnection()
      for (const timer of timers) clearInterval(timer)
      sync.destroy()
    },
  }
}
