import { useRef } from 'react'
import { useNavigate } from 'react-router'
import { historyIndex } from '../../core/routes/historyAddresses'
import { blockIfDirty } from '../../shell/parts/unsaved'
import { useCloseByKey } from '../../shell/settingsFrame/useCloseByKey'

/** Returns to the page that opened the settings, however many sections were visited, unless changes are unsaved. */
export function useCloseSettings(): () => void {
  const navigate = useNavigate()
  const opened = useRef(historyIndex())
  const close = () => {
    if (blockIfDirty()) return
    // On a phone, after a reload in a section, the list of sections is one entry before the page's first one.
    const steps = Math.max(historyIndex() - opened.current, 0) + 1
    if (steps <= historyIndex()) navigate(-steps)
    else navigate('/home', { replace: true })
  }
  useCloseByKey(close)
  return close
}
