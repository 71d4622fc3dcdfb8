/*
 * Checks that the command filter ignores case, Turkish marks and the leading slash, and puts names
 * that begin with the query before those that contain it.
 */
import { expect, test } from 'vitest'
import { filterSlashCommands, slashCommandEntries } from './slashCommands'

/**
 * Returning the key as its text avoids the need for translations.
 */
const commands = slashCommandEntries((key) => key)

test.each([
  ['e', ['/etkinlik', '/davet', '/anket', '/spoiler', '/me']],
  ['/ZAMANAŞ', ['/zamanaşımı']],
  ['zamanasimi', ['/zamanaşımı']],
  ['/', commands.map(({ name }) => name)],
  ['yok', []],
])('%j finds commands that begin so, then those that hold it', (query, found) => {
  expect(filterSlashCommands(commands, query).map(({ name }) => name)).toEqual(found)
})
