import { useEffect } from 'react'
import { onEvents } from '../core/gateway/gateway'
import { ANNOUNCEMENT_REFRESH_MS, applyPlatformConfig, fetchPlatformConfig } from '../core/server/platformConfig'

/** Pages that a switch opens wait for the answer, so it is asked for before the frame is drawn for the first time. */
let isAskedFor = true
void fetchPlatformConfig()

/** Keeps the public configuration fresh on every signed-in page, the settings too. */
export function useFreshPlatformConfig() {
  useEffect(() => {
    const refresh = () => void fetchPlatformConfig()
    if (!isAskedFor) refresh()
    isAskedFor = false
    const timer = setInterval(refresh, ANNOUNCEMENT_REFRESH_MS)
    window.addEventListener('focus', refresh)
    const stopEvents = onEvents({ PLATFORM_CONFIG_UPDATE: applyPlatformConfig })
    return () => {
      clearInterval(timer)
      window.removeEventListener('focus', refresh)
      stopEvents()
    }
  }, [])
}
