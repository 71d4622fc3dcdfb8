import { expect, test } from 'vitest'
import { NAMED } from './chunks'

const files = Object.keys(
  import.meta.glob(['../src/**', '../../../{design-system,locales,packages}/**/*.{ts,tsx,json}', '!**/*.test.*']),
)
const PACKAGES = /^(rolldown|dnd-kit)/

/** "a/(b|c)" names two modules. */
function each(named: string): string[] {
  const [group, choices] = /\(([^()]*)\)/.exec(named) ?? []
  return group && choices ? choices.split('|').flatMap((one) => each(named.replace(group, one))) : [named]
}

test('every module that is assigned to a file exists', () => {
  const isThere = (module: string) => files.some((file) => new RegExp(`${module}\\.`).test(file))
  const own = NAMED.flatMap(each).filter((module) => !PACKAGES.test(module))
  expect(own.filter((module) => !isThere(module))).toEqual([])
  expect(own.length).toBeGreaterThan(50)
})
