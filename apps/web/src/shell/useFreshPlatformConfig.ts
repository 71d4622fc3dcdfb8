import type { PlatformConfigPatch } from '@kelva/contract/platformConfig'
import { useEffect } from 'react'
import { subscribeDispatch } from '../core/gateway/gateway'
import { ANNOUNCEMENT_REFRESH_MS, applyPlatformConfig, fetchPlatformConfig } from '../core/server/platformConfig'

/** Keeps the public configuration fresh on every signed-in page, the settings too. */
export function useFreshPlatformConfig() {
  useEffect(() => {
    const refresh = () => void fetchPlatformConfig()
    refresh()
    const timer = setInterval(refresh, ANNOUNCEMENT_REFRESH_MS)
    window.addEventListener('focus', refresh)
    const stopEvents = subscribeDispatch((event, data) => {
      if (event === 'PLATFORM_CONFIG_UPDATE') applyPlatformConfig(data as PlatformConfigPatch)
    })
    return () => {
      clearInterval(timer)
      window.removeEventListener('focus', refresh)
      stopEvents()
    }
  }, [])
}
