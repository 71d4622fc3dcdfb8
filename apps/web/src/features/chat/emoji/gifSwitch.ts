import { useEffect } from 'react'
import { create } from 'zustand'
import { usePlatformConfig } from '../../../core/server/platformConfig'
import { fetchGifSwitch } from './api'

const useGifSwitch = create(() => ({ enabled: false }))
let asked = false
/** Set when the operators switch GIFs on: the configuration that this page has read is older. */
let isOutdated = false

/** Whether GIFs are offered. The page asks once, and again after they were off or without an answer. */
export function useGifEnabled(): boolean {
  const isSwitchedOn = usePlatformConfig(({ features }) => features.gifs)
  useEffect(() => {
    if (!isSwitchedOn) {
      asked = false
      isOutdated = true
    } else if (!asked) {
      asked = true
      void fetchGifSwitch(isOutdated).then((enabled) => {
        if (enabled === null) asked = false
        else useGifSwitch.setState({ enabled })
      })
    }
  }, [isSwitchedOn])
  return useGifSwitch((state) => state.enabled) && isSwitchedOn
}
