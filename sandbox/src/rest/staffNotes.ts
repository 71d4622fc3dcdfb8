/** Notes about accounts and communities, for everybody on the team who sees their pages. */
import type { StaffNoteTarget } from '@kelva/contract/staff/choices'
import { NoteRequest, NotesQuery } from '@kelva/contract/staff/requests'
import type { StaffPermission } from '@kelva/contract/staff/roles'
import { body, type Family, param, query } from '../http'
import { forbidden, Refusal, unknown } from '../refusals'
import { anyCommunity } from '../staff/communities'
import { addNote, deleteNote, mayDelete, notesOn } from '../staff/notes'

/**
 * Lets staff list, add and delete notes about an account or a community. The permission needed is
 * the one for viewing the kind of subject the note is about, so the routes look it up by target
 * type: in the query when listing, in the body when adding, and in the stored note when deleting.
 * Deleting also has to pass mayDelete.
 */
const READ_WITH: Record<StaffNoteTarget, StaffPermission> = { USER: 'users.view', COMMUNITY: 'communities.view' }

export const staffNotes: Family = (app, platform) => {
  const { staff } = platform

  app.get('/staff/notes', (c) => {
    const subject = query(c, NotesQuery)
    const viewer = staff.enter(c, READ_WITH[subject.targetType])
    return c.json({ items: notesOn(platform, subject, viewer) })
  })

  app.post('/staff/notes', async (c) => {
    // The body decides which permission applies, so entry is checked once without a named
    // permission before the body is read, and again when the target type is known.
    staff.enter(c, null)
    const { body: text, ...subject } = await body(c, NoteRequest)
    const author = staff.enter(c, READ_WITH[subject.targetType])
    const { world } = platform
    if (subject.targetType === 'USER' && !world.accounts.has(subject.targetId)) throw unknown('USER')
    if (subject.targetType === 'COMMUNITY' && !anyCommunity(world, subject.targetId)) throw unknown('COMMUNITY')
    addNote(platform, author, subject, text)
    return c.body(null, 204)
  })

  app.delete('/staff/notes/:id', (c) => {
    staff.enter(c, null)
    const note = platform.world.staff.notes.get(param(c, 'id'))
    if (!note) throw new Refusal(404, 'NOT_FOUND', 'Not bulunamadı.')
    // The id alone does not tell the kind of subject, so the note has to be found before its
    // permission can be asked for.
    const actor = staff.enter(c, READ_WITH[note.targetType])
    if (!mayDelete(note, actor)) throw forbidden()
    deleteNote(platform, actor, note)
    return c.body(null, 204)
  })
}
