import { type ComponentType, useEffect, useState } from 'react'
import './backdrop.css'

/** Kept for the next screen, which then shows it from the start. */
let scenery: ComponentType<{ isLate: boolean }> | null = null

/** The landscape behind every screen before the application. The screen itself does not wait for it. */
export function AuthBackdrop() {
  const [isLate] = useState(scenery === null)
  const [Scenery, setScenery] = useState(() => scenery)

  useEffect(() => {
    if (scenery) return
    import('./AuthScenery').then(
      ({ AuthScenery }) => {
        scenery = AuthScenery
        setScenery(() => AuthScenery)
      },
      () => {}, // the screen works without it
    )
  }, [])

  return (
    <div className="auth-backdrop" aria-hidden="true">
      {Scenery && <Scenery isLate={isLate} />}
    </div>
  )
}
