/** What the staff write down about accounts and communities for each other. */

import type { Snowflake } from '@kelva/contract/records'
import type { StaffNote } from '@kelva/contract/staff/accounts'
import type { StaffNoteTarget } from '@kelva/contract/staff/choices'
import type { Platform } from '../platform'
import type { Account, World } from '../state'
import { anyCommunity } from './communities'
import type { NoteState, Target } from './state'
import { accountTarget } from './suspensions'

interface Subject {
  targetType: StaffNoteTarget
  targetId: Snowflake
}

export function addNote(platform: Platform, author: Account, { targetType, targetId }: Subject, body: string) {
  const { world } = platform
  const note: NoteState = {
    id: world.newId(),
    targetType,
    targetId,
    authorId: author.user.id,
    createdAt: world.iso(),
    body,
  }
  world.staff.notes.set(note.id, note)
  platform.staff.log(author, 'NOTE_ADD', targetOf(world, note))
}

export function deleteNote(platform: Platform, actor: Account, note: NoteState) {
  platform.world.staff.notes.delete(note.id)
  platform.staff.log(actor, 'NOTE_DELETE', targetOf(platform.world, note))
}

/** The note as the log names it: by the account or community that it is about. */
function targetOf(world: World, { id, targetId }: NoteState): Target {
  const account = world.accounts.get(targetId)
  const label = account ? accountTarget(account).label : anyCommunity(world, targetId)?.name
  return { type: 'NOTE', id, label }
}

/** The author of a note may delete it, and so may the team's leaders. */
export const mayDelete = ({ authorId }: NoteState, { user }: Account) =>
  authorId === user.id || user.staffRole === 'OWNER' || user.staffRole === 'ADMIN'

/** The newest first. */
export const notesOn = (platform: Platform, { targetType, targetId }: Subject, viewer: Account): StaffNote[] =>
  [...platform.world.staff.notes.values()]
    .filter((note) => note.targetType === targetType && note.targetId === targetId)
    .reverse()
    .map((note) => ({
      id: note.id,
      author: platform.staff.person(note.authorId),
      createdAt: note.createdAt,
      body: note.body,
      canDelete: mayDelete(note, viewer),
    }))
