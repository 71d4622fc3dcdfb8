/** The film gets quieter while people in the salon talk. */

import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useState } from 'react'
import { create } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { filmVolume } from '../filmVolume'
import type { FilmPlayer } from '../players/filmPlayer'
import { useSalonStore } from '../salonStore'
import { DuckRamp, duckLevel } from './duckRamp'

const DUCK_KEY = 'kelva.cinema.duck'
const RAMP_STEP_MS = 30

export interface SalonDuck {
  /** Who talks while the film is lowered. */
  talkers: Snowflake[]
  ducked: boolean
  /** 0 to 1: the part of the film's volume that remains. */
  level: number
  /** The volume of the film then, in whole percent. */
  percent: number
}

/** Whether this person wants films lowered; the salon's own switch decides for everybody. */
export function readDuckPreference(): boolean {
  try {
    return localStorage.getItem(DUCK_KEY) !== 'off'
  } catch {
    return true
  }
}

export function writeDuckPreference(isOn: boolean): void {
  try {
    localStorage.setItem(DUCK_KEY, isOn ? 'on' : 'off')
  } catch {
    // Without storage it lasts as long as the page.
  }
}

const usePreferenceStore = create(() => ({ isOn: readDuckPreference() }))

function setDuckPreference(isOn: boolean): void {
  writeDuckPreference(isOn)
  usePreferenceStore.setState({ isOn })
}

/** The preference and its setter; every part of the page sees a change at once. */
export function useDuckPreference(): readonly [boolean, (isOn: boolean) => void] {
  return [usePreferenceStore((state) => state.isOn), setDuckPreference]
}

/** The other members who talk where this person hears them. */
function useTalkingMembers(): Snowflake[] {
  const channelId = useSalonStore((state) => state.salon?.channelId)
  const isDeafened = useVoiceSelfStore((state) => state.deafened)
  const talking = useVoiceSessionStore((voice) =>
    voice.status === 'connected' && voice.channelId === channelId && !isDeafened ? voice.talking : null,
  )
  return useSalonStore(
    useShallow(({ members, me }) => {
      if (!talking) return []
      return talking.filter((id) => id !== me.id && members.some(({ user }) => user.id === id))
    }),
  )
}

/** Sets the volume of the film, lowered or not. Nothing else sets it. */
export function useSalonDuck(player: FilmPlayer | null): SalonDuck {
  const [ramp] = useState(() => new DuckRamp())
  const volume = useSalonStore((state) => state.volume)
  const muted = useSalonStore((state) => state.muted)
  const isAllowed = useSalonStore((state) => state.salon?.duckEnabled === true)
  const [isWanted] = useDuckPreference()
  const talkers = useTalkingMembers()
  const ducked = isAllowed && isWanted && !muted && volume > 0 && talkers.length > 0

  useEffect(() => {
    ramp.set(ducked)
    const apply = () => player?.setVolume(filmVolume(volume, muted, ramp.level))
    apply()
    if (ramp.settled) return
    const timer = setInterval(() => {
      apply()
      if (ramp.settled) clearInterval(timer)
    }, RAMP_STEP_MS)
    return () => clearInterval(timer)
  }, [ramp, ducked, player, volume, muted])

  const level = duckLevel(ducked)
  return {
    talkers: ducked ? talkers : [],
    ducked,
    level,
    percent: Math.round(filmVolume(volume, muted, level) * 100),
  }
}
