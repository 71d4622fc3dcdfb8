import { matchRoutes } from 'react-router'
import { routeTable } from './routeTable'

/** Whether the application has a page at the path. Navigation leaves out what a build does not have. */
export function hasPage(path: string): boolean {
  return matchRoutes(routeTable, path)?.at(-1)?.route.path !== '*'
}
