import type { UserSettings } from '@kelva/contract/userSettings'
import { useCallback, useLayoutEffect, useRef } from 'react'
import { type AppearanceSettings, appearanceFromSettings, applyAppearance } from '../../../core/account/appearance'

type Preview = Partial<AppearanceSettings>

/**
 * Styles the page with slider values that are not saved yet. Each stays in effect, whatever record arrives meanwhile,
 * until the record contains it too.
 */
export function useLivePreview(settings: UserSettings): { preview: (values: Preview) => void; forget: () => void } {
  const latest = useRef(settings)
  const unsaved = useRef<Preview>({})

  const show = useCallback(() => {
    const saved = appearanceFromSettings(latest.current)
    const open = Object.entries(unsaved.current).filter(([name, value]) => saved[name as keyof Preview] !== value)
    unsaved.current = Object.fromEntries(open)
    applyAppearance({ ...saved, ...unsaved.current })
  }, [])

  useLayoutEffect(() => {
    latest.current = settings
    // The record itself has been applied already.
    if (Object.keys(unsaved.current).length > 0) show()
  }, [settings, show])

  const preview = useCallback(
    (values: Preview) => {
      unsaved.current = { ...unsaved.current, ...values }
      show()
    },
    [show],
  )
  const forget = useCallback(() => {
    unsaved.current = {}
  }, [])
  return { preview, forget }
}
