import { useNavigate } from 'react-router'
import { stepsOut } from '../../core/routes/historyAddresses'
import { blockIfDirty } from '../parts/unsaved'
import { useCloseByKey } from './useCloseByKey'

/**
 * Returns a function that closes the settings at the path, unless something is unsaved, and shows the given address. If
 * they were opened from there, it goes back there, so that the way back never leads through them again.
 */
export function useLeaveSettings(path: string, address: string, state?: object): () => void {
  const navigate = useNavigate()
  const close = () => {
    if (blockIfDirty()) return
    const steps = stepsOut(path, address)
    if (steps) void navigate(-steps)
    else void navigate(address, { replace: true, state })
  }
  useCloseByKey(close)
  return close
}
