import { hasStaffPermission, rolePermissions, STAFF_ROLES, type StaffRole } from '@kelva/contract/staff/roles'
import { expect, test } from 'vitest'
import { STAFF_PAGES } from './pages'
import { sectionFromPath, staffSections, staffSectionsFor } from './sections'

test('every section has a page, and every page a section', () => {
  const paths = new Set(Object.keys(STAFF_PAGES).map((path) => path.split('/')[0]))
  expect(staffSections.map(({ path }) => path).toSorted()).toEqual([...paths].toSorted())
})

test('each role sees only the sections that it may open', () => {
  const doors = (role: StaffRole) => staffSectionsFor(role).map(({ id }) => id)
  expect(STAFF_ROLES.map((role) => [rolePermissions[role].length, doors(role).length])).toEqual([
    [38, 24],
    [37, 24],
    [19, 15],
    [11, 14],
    [4, 9],
  ])
  expect(doors('SUPPORT').join()).toBe(
    'overview,communities,showcase,cinema,users,privacy,feedback,contact,economy,market,settings,emails,releases,approvals',
  )
  expect(hasStaffPermission('ADMIN', 'staff.manage')).toBe(false)
  // A role from a newer server, and the name of a property that every object has.
  expect(['JANITOR', 'constructor', null].map((role) => hasStaffPermission(role, 'overview.view'))).toEqual([
    false,
    false,
    false,
  ])
})

test.each([
  ['/staff', 'overview'],
  ['/staff/', 'overview'],
  ['/staff/nothing', 'overview'],
  ['/staff/approvals', 'approvals'],
  ['/staff/communities/7/more', 'communities'],
  ['/home', 'overview'],
])('%s belongs to %s', (path, section) => {
  expect(sectionFromPath(path)).toBe(section)
})
