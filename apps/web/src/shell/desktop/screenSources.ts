import type { ScreenSource } from '@kelva/shared/desktopBridge'
import { useEffect, useState } from 'react'
import { desktopBridge } from '../../core/host/config'
import { CLOSED_SCREEN_PICKER, useScreenPicker } from './hostState'

const REFRESH_MS = 2000

/** The screens and windows that can be shared, kept current; null until the host has answered for the first time. */
export function useScreenSources(): ScreenSource[] | null {
  const [sources, setSources] = useState<ScreenSource[] | null>(null)
  useEffect(() => {
    let isOpen = true
    let timer: ReturnType<typeof setTimeout> | undefined
    // One after the other: a computer that needs long for its pictures is not asked for more meanwhile.
    const load = async () => {
      const answer = await desktopBridge?.screen.getSources().catch(() => null)
      if (!isOpen) return
      setSources((held) => answer ?? held ?? [])
      timer = setTimeout(load, REFRESH_MS)
    }
    void load()
    return () => {
      isOpen = false
      clearTimeout(timer)
    }
  }, [])
  return sources
}

export const closeScreenPicker = (): void => useScreenPicker.setState(CLOSED_SCREEN_PICKER)

/** Closes the picker without a choice. The host has to be told, or a capture would wait for ever. */
export function cancelScreenPicker(): void {
  if (!useScreenPicker.getState().open) return
  desktopBridge?.screen.cancel()
  closeScreenPicker()
}
