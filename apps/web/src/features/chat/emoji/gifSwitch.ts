import { useEffect } from 'react'
import { create } from 'zustand'
import { fetchGifSwitch } from './api'

const useGifSwitch = create(() => ({ enabled: false }))
let asked = false

/** Whether GIFs are offered. The page asks once; without an answer there are none. */
export function useGifEnabled(): boolean {
  useEffect(() => {
    if (asked) return
    asked = true
    fetchGifSwitch().then(
      (enabled) => useGifSwitch.setState({ enabled }),
      () => {},
    )
  }, [])
  return useGifSwitch((state) => state.enabled)
}
