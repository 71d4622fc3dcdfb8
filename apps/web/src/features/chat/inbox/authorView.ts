import type { ServerMessage, UserPresence } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { toPersonView } from '../../../core/people/relationships'

/** The platform writes messages of its own. */
const SYSTEM_NAME = 'KELVA'

/** The author of a message, outside its conversation. */
export function authorView(message: ServerMessage, presence?: UserPresence): PersonView {
  const { author, authorName, authorAvatar, webhookId } = message
  if (!author)
    return {
      id: webhookId ?? 'system',
      name: authorName || SYSTEM_NAME,
      avatar: { src: authorAvatar ?? null, art: null },
    }
  const person = toPersonView(author, presence)
  return authorName ? { ...person, name: authorName } : person
}
