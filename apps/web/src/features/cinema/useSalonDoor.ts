import type { SalonView } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { useCallback, useEffect, useRef, useState } from 'react'
import { onEvents } from '../../core/gateway/gateway'
import { useAfterConnect } from '../../core/gateway/useReady'
import { cinemaApi } from './api'
import { seedClock } from './clock'
import { createPaced } from './paced'
import { useSalonStore } from './salonStore'

const SCHEDULED_REFRESH_MS = 60_000
/** After this time the next page is shown, or the person has stayed here. */
const LEAVING_MS = 2000
/** Every member who joins a showing causes an event, and hundreds may wait at its door. */
const EVENTS_PACE_MS = 3000

/** What a person sees before they are inside the salon. */
export type SalonDoor =
  | { kind: 'loading' | 'missing' | 'room' }
  /** Without a view, the salon ended while the person was inside; the store still has it. */
  | { kind: 'ended'; view: SalonView | null }
  | { kind: 'scheduled' | 'gate'; view: SalonView }

function doorOf(view: SalonView): SalonDoor {
  if (view.endedAt) return { kind: 'ended', view }
  if (view.playback.status === 'scheduled') return { kind: 'scheduled', view }
  return view.me.member ? { kind: 'room' } : { kind: 'gate', view }
}

/** Opens a salon for the life of the component, for which `meId` and `salonId` stay the same. */
export function useSalonDoor(salonId: Snowflake, meId: Snowflake | null) {
  const [door, setDoor] = useState<SalonDoor>({ kind: 'loading' })
  const isHere = useRef(false)
  const isLeaving = useRef(false)
  /** Counts requests and answers: of several pending answers only the newest is used. */
  const news = useRef(0)

  const receive = useCallback(
    (view: SalonView, receivedAt: number) => {
      if (!isHere.current || isLeaving.current) return
      news.current += 1
      seedClock(view.serverNow, receivedAt)
      useSalonStore.getState().load(view, meId)
      setDoor(doorOf(view))
    },
    [meId],
  )

  useEffect(() => {
    if (!meId) return
    isHere.current = true
    useSalonStore.getState().reset()
    cinemaApi.get(salonId).then(
      (view) => receive(view, Date.now()),
      () => isHere.current && setDoor({ kind: 'missing' }),
    )
    return () => {
      isHere.current = false
      useSalonStore.getState().reset()
    }
  }, [salonId, meId, receive])

  /** Requests the salon again; without an answer everything stays as it is. */
  const refresh = useCallback(async () => {
    news.current += 1
    const asked = news.current
    const view = await cinemaApi.get(salonId).catch(() => null)
    if (view && asked === news.current) receive(view, Date.now())
  }, [salonId, receive])

  const { kind } = door
  const ended = useSalonStore((state) => state.ended)
  useEffect(() => {
    if (kind === 'room' && ended) setDoor(ended === 'gone' ? { kind: 'missing' } : { kind: 'ended', view: null })
  }, [kind, ended])

  // The server removes members who were silent for long, and those who leave on another device.
  const isMember = useSalonStore((state) => state.me.member)
  useEffect(() => {
    if (kind === 'room' && !isMember) void refresh()
  }, [kind, isMember, refresh])

  const isOutside = kind === 'scheduled' || kind === 'gate'
  const channelId = isOutside ? door.view.channelId : null
  useEffect(() => {
    if (!channelId) return
    const look = createPaced<void>(refresh, EVENTS_PACE_MS)
    const unsubscribe = onEvents({
      CINEMA_CHANNEL_UPDATE(update) {
        if (update.channelId === channelId) look.send()
      },
    })
    return () => {
      unsubscribe()
      look.stop()
    }
  }, [channelId, refresh])
  useEffect(() => {
    if (kind !== 'scheduled') return
    const timer = setInterval(refresh, SCHEDULED_REFRESH_MS)
    return () => clearInterval(timer)
  }, [kind, refresh])
  // The room requests the salon itself, together with its events.
  useAfterConnect(() => {
    if (isOutside || kind === 'missing') void refresh()
  })

  const join = useCallback(async () => receive(await cinemaApi.join(salonId), Date.now()), [salonId, receive])
  /** Gives up the seat. This page stays as it is until the next one is shown, unless the person comes back. */
  const leave = useCallback(() => {
    isLeaving.current = true
    setTimeout(() => {
      isLeaving.current = false
      if (isHere.current) void refresh()
    }, LEAVING_MS)
    // People can leave even when this request does not reach the server.
    void cinemaApi.leave(salonId).catch(() => {})
  }, [salonId, refresh])
  return { door, receive, join, leave }
}
