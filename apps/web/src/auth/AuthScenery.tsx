import { joinClassNames, Scene } from '@kelva/ui'
import { AuthSky } from './AuthSky'
import './scenery.css'

/** The landscape at dusk, under its sky. One that comes late fades in. */
export const AuthScenery = ({ isLate }: { isLate: boolean }) => (
  <div className={joinClassNames('auth-scenery', isLate && 'is-late')}>
    <Scene kind="dusk" seed={11} />
    <AuthSky />
    <div className="auth-scrim" />
  </div>
)
