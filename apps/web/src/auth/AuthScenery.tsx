import { Scene } from '@kelva/ui'
import { AuthSky } from './AuthSky'
import './scenery.css'

/** The landscape at dusk, under its sky. */
export const AuthScenery = () => (
  <>
    <Scene kind="dusk" seed={11} />
    <AuthSky />
    <div className="auth-scrim" />
  </>
)
