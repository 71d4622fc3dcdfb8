import { SystemMessage } from '@kelva/ui'
import { people } from './people'

/** Shown above the messages of every sample channel. */
export const WelcomeMessage = () => (
  <SystemMessage time="20:58">
    <b>{people.ferin.name}</b> Pixel World’e katıldı. Hoş geldin! 👋
  </SystemMessage>
)
