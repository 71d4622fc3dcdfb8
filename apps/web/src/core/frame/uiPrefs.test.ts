/*
 * Tests that interface preferences and last visited channels survive odd contents of browser
 * storage. Values are written raw under their keys and read back through the functions, which must
 * fall back to defaults instead of throwing.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getLastChannel, loadUiPrefs, saveLastChannel, saveUiPrefs } from './uiPrefs'

const DEFAULTS = { membersOpen: true, collapsedCategories: [], openFolders: [] }
const stored = () => JSON.parse(localStorage.getItem('kelva.ui')!)

beforeEach(() => localStorage.clear())

test('a save changes its fields only and keeps those it does not know', () => {
  localStorage.setItem('kelva.ui', '{"membersOpen":false,"later":1}')
  saveUiPrefs({ openFolders: ['3'] })
  expect(stored()).toEqual({ ...DEFAULTS, membersOpen: false, openFolders: ['3'], later: 1 })
})

// The last text is a proper object with fields of the wrong type, so each field has to be checked
// on its own.
test.each(['{broken', 'null', '[1]', '"text"', '{"openFolders":{},"membersOpen":"no"}'])(
  'stored %s counts as nothing',
  (text) => {
    localStorage.setItem('kelva.ui', text)
    localStorage.setItem('kelva.lastChannel', text)
    expect(loadUiPrefs()).toEqual(DEFAULTS)
    expect(getLastChannel('5')).toBeNull()
    saveLastChannel('5', '/c/5/7')
    expect(getLastChannel('5')).toBe('/c/5/7')
  },
)

test('storage that refuses leaves the defaults', () => {
  // Where it is turned off, the mere access throws.
  const access = vi.spyOn(globalThis, 'localStorage', 'get').mockImplementation(() => {
    throw new Error('denied')
  })
  // Neither the save nor the load may throw; the test would fail here.
  saveUiPrefs({ membersOpen: false })
  const prefs = loadUiPrefs()
  access.mockRestore()
  expect(prefs).toEqual(DEFAULTS)
  // Readable only after the mock is removed.
  expect(localStorage).toHaveLength(0)
})
