import { useRef } from 'react'
import { useNavigate } from 'react-router'
import { blockIfDirty } from '../../shell/parts/unsaved'
import { useCloseByKey } from '../../shell/settingsFrame/useCloseByKey'

/** The place of the shown entry in the application's own history. */
const historyIndex = (): number => window.history.state?.idx ?? 0

/** Leads back to where the settings were opened from, however many sections were visited, unless something is unsaved. */
export function useCloseSettings(): () => void {
  const navigate = useNavigate()
  const opened = useRef(historyIndex())
  const close = () => {
    if (blockIfDirty()) return
    // After a reload in a section, the list of a phone lies before the entry that this page began with.
    const steps = Math.max(historyIndex() - opened.current, 0) + 1
    if (steps <= historyIndex()) navigate(-steps)
    else navigate('/home', { replace: true })
  }
  useCloseByKey(close)
  return close
}
