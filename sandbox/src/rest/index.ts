/** Every family of the REST interface; a new one joins here. */
import type { Family } from '../http'
import { auth } from './auth'
import { config } from './config'
import { messages } from './messages'

export const families: Family[] = [config, auth, messages]
