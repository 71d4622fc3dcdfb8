/*
 * Sorts sixteen of the sample people into four groups for the member list, each person in one
 * group.
 */
import type { MemberGroup } from '@kelva/ui'
import { people, type SamplePerson } from './people'

const { lavo, nuve, pirel, tiko, ferin, obel, lirya, suvo, noya, dagen, zefa, ilvo, kefo, ruvi, umlo, yelo } = people

/**
 * Wraps each person as the list expects: `members(kefo, ruvi)` gives two objects with a `person`
 * field. It sets nothing else, so lavo, who also has a crown, is written out by hand.
 */
const members = (...persons: SamplePerson[]) => persons.map((person) => ({ person }))

/** The counts are those of whole groups, though the list shows only some people. */
export const SAMPLE_MEMBER_GROUPS: readonly MemberGroup[] = [
  {
    id: 'admin',
    label: 'Yönetici',
    count: 2,
    members: [{ person: lavo, crown: true }, ...members(nuve)],
  },
  { id: 'mod', label: 'Moderatör', count: 3, members: members(pirel, tiko, ferin) },
  {
    id: 'online',
    label: 'Çevrimiçi',
    count: 128,
    members: members(obel, lirya, suvo, dagen, zefa, ilvo, yelo, umlo, noya),
  },
  { id: 'offline', label: 'Çevrimdışı', count: 8200, members: members(kefo, ruvi) },
]
