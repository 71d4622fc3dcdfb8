import type { Thread } from '@kelva/contract/records'
import type { ChatPermissions } from './permissions'

/** Key of what the composer says about a thread that can be written in. */
export function threadNotice({ archived, locked }: Thread, { send, manageThreads }: ChatPermissions): string | null {
  if (archived && !locked && send) return 'thread.archivedNotice'
  return locked && manageThreads ? 'thread.lockedModNotice' : null
}

/** Key of why a thread cannot be written in. */
export function threadLock({ archived, locked }: Thread, { send }: ChatPermissions): string | null {
  if (!locked || send) return null
  return archived ? 'thread.archivedLocked' : 'thread.locked'
}
