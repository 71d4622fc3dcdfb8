import { useSyncExternalStore } from 'react'
import { useGatewayStore } from '../../core/realtime/store'

function subscribe(listener: () => void): () => void {
  addEventListener('online', listener)
  addEventListener('offline', listener)
  return () => {
    removeEventListener('online', listener)
    removeEventListener('offline', listener)
  }
}

/** Whether the browser has no network, or the gateway has noticed that. */
export function useIsOffline(): boolean {
  const hasNetwork = useSyncExternalStore(subscribe, () => navigator.onLine)
  const isCutOff = useGatewayStore((state) => state.connection === 'offline')
  return isCutOff || !hasNetwork
}
