import { Scene } from '@kelva/ui'
import { AuthSky } from './AuthSky'
import './backdrop.css'

/** The landscape at dusk behind every screen on the way into the application. */
export function AuthBackdrop() {
  return (
    <div className="auth-backdrop" aria-hidden="true">
      <Scene kind="dusk" seed={11} />
      <AuthSky />
      <div className="auth-scrim" />
    </div>
  )
}
