import { CINEMA_LIMITS, type Salon } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useMemo, useRef, useState } from 'react'
import { type StoreApi, useStore } from 'zustand'
import { useLocalFileStore } from '../files/localFileStore'
import { reportReadiness } from '../reportReadiness'
import { sendDriftReport } from '../salonFrames'
import { useSalonStore } from '../salonStore'
import { createReadings, type FilmReadings } from './filmReadings'
import { type FilmSource, type FilmState, NO_FILM, openFilm } from './openFilm'

/** Changes rarely. Components at the leaves read what moves with the film, by `useFilmPosition` and `useFilmDrift`. */
export interface SalonPlayer extends FilmState {
  /** The ref of the element that contains the player. */
  host: (element: HTMLElement | null) => void
  /** The viewer has to pick their own copy of the film. */
  needsFile: boolean
  /** For a single read, without a subscription. */
  positionNow: () => number
  readings: StoreApi<FilmReadings>
}

/** The film's position in ms, four times a second. */
export const useFilmPosition = ({ readings }: SalonPlayer): number => useStore(readings, (state) => state.positionMs)

/** How far this player is from where it should be, in ms; null while the film is paused. */
export const useFilmDrift = ({ readings }: SalonPlayer): number | null => useStore(readings, (state) => state.driftMs)

/** Mounts the player that the salon's film needs and keeps it in step with the others. A shared screen needs none. */
export function useSalonPlayer(salon: Salon | null, isActive: boolean, title: string): SalonPlayer {
  const [element, host] = useState<HTMLElement | null>(null)
  const [film, setFilm] = useState(NO_FILM)
  const [readings] = useState(createReadings)
  const fileUrl = useLocalFileStore(({ salonId, file }) =>
    salonId === salon?.id && file.kind === 'ready' ? file.url : null,
  )
  const openId = isActive ? salon?.id : undefined
  const sourceType = salon?.sourceType
  const sourceRef = sourceType === 'youtube' ? salon?.sourceRef : sourceType === 'local_file' ? fileUrl : null

  // A salon's title changes with its members, and that must not load the film again.
  const latestTitle = useRef(title)
  useEffect(() => {
    latestTitle.current = title
  })

  useEffect(() => {
    if (!openId || !element || !sourceRef) return
    return openFilm({
      salonId: openId,
      source: { type: sourceType, ref: sourceRef } as FilmSource,
      title: latestTitle.current,
      host: element,
      readings,
      publish: (change) => setFilm((current) => ({ ...current, ...change })),
    })
  }, [openId, sourceType, sourceRef, element, readings])

  useEffect(() => {
    if (!openId) return
    confirmKeptFile(openId)
    const report = () => {
      const { driftMs, buffering } = readings.getState()
      sendDriftReport(openId, driftMs ?? 0, buffering)
    }
    const timer = setInterval(report, CINEMA_LIMITS.driftReportMs)
    return () => clearInterval(timer)
  }, [openId, readings])

  const durationMs = salon?.durationMs ?? film.durationMs
  const needsFile = sourceType === 'local_file' && !fileUrl
  return useMemo(
    () => ({
      ...film,
      host,
      durationMs,
      needsFile,
      positionNow: () => film.player?.positionMs() ?? 0,
      readings,
    }),
    [film, durationMs, needsFile, readings],
  )
}

/** A member who comes back with the same file is new to the server, so the file is reported again. */
function confirmKeptFile(salonId: Snowflake): void {
  const { salonId: heldFor, file, subtitleLabel } = useLocalFileStore.getState()
  if (heldFor !== salonId || file.kind !== 'ready') return
  const { members, me } = useSalonStore.getState()
  const readyState = members.find(({ user }) => user.id === me.id)?.readyState
  if (readyState !== 'waiting' && readyState !== 'loading') return
  reportReadiness(salonId, { readyState: 'ready', fingerprint: file.fingerprint, subtitleLabel })
}
