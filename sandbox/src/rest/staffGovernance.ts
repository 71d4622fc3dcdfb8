/** The staff among themselves: the log of all they do, and who belongs to the team. */
import type { AuditEntry, StaffPage } from '@kelva/contract/staff/governance'
import { AuditQuery, TeamAddRequest, TeamRoleRequest } from '@kelva/contract/staff/requests'
import { body, type Family, param, query } from '../http'
import { conflict, unknown } from '../refusals'
import { changeRole, teamView } from '../staff/team'

const AUDIT_PAGE = 50

export const staffGovernance: Family = (app, platform) => {
  app.get('/staff/audit', (c) => {
    platform.staff.enter(c, 'audit.view')
    const { action, targetType, targetId, actorId, before } = query(c, AuditQuery)
    // Filters that are absent let everything through, and those given must all match. An entry
    // without a target drops out once a target type or id is asked for. before is exclusive and
    // compared as a number.
    const found = platform.world.staff.audit.filter(
      (entry) =>
        (!action || entry.action === action) &&
        (!targetType || entry.target?.type === targetType) &&
        (!targetId || entry.target?.id === targetId) &&
        (!actorId || entry.actorId === actorId) &&
        (!before || entry.seq < Number(before)),
    )
    // Relies on the log being kept oldest first: the last entries are cut off and turned round, so
    // the newest leads.
    const items = found
      .slice(-AUDIT_PAGE)
      .reverse()
      .map((entry) => platform.staff.auditView(entry))
    // The lowest seq shown is the cursor for the next page. With entries 1 to 120 the first page
    // shows 120 to 71 and next is "71"; the last shows 20 to 1 and next is null.
    const next = found.length > AUDIT_PAGE ? String(items.at(-1)!.seq) : null
    return c.json({ items, next } satisfies StaffPage<AuditEntry>)
  })

  app.get('/staff/audit/verify', (c) => {
    const account = platform.staff.enter(c, 'audit.view')
    // Verified before the check itself is logged, so the result doesn't cover the AUDIT_VERIFY
    // entry that follows.
    const result = platform.staff.verifyLog()
    platform.staff.log(account, 'AUDIT_VERIFY', null, { ...result })
    return c.json(result)
  })

  app.get('/staff/team', (c) => c.json(teamView(platform, platform.staff.enter(c, 'staff.view'))))

  app.post('/staff/team', async (c) => {
    const actor = platform.staff.change(c, 'staff.manage')
    const { username, role, reason } = await body(c, TeamAddRequest)
    const person = [...platform.world.accounts.values()].find(({ user }) => user.username === username)
    // Bots are answered as if they didn't exist, so none can join the team through this route.
    if (!person || person.user.bot) throw unknown('USER')
    if (person.user.staffRole) throw conflict('Bu kişi zaten ekipte.')
    return c.json(changeRole(platform, actor, person, role, reason))
  })

  app.put('/staff/team/:userId', async (c) => {
    const actor = platform.staff.change(c, 'staff.manage')
    const { role, reason } = await body(c, TeamRoleRequest)
    const person = platform.world.accounts.get(param(c, 'userId'))
    // Serves people already in the team. An account without a role gets the same answer as a
    // missing one; adding goes through the POST route.
    if (!person?.user.staffRole) throw unknown('USER')
    return c.json(changeRole(platform, actor, person, role, reason))
  })
}
