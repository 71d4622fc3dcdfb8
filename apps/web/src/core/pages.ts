import { matchRoutes } from 'react-router'
import { routeTable } from './routeTable'

/** How the route table writes the page at the path, such as `/c/:communityId`. */
export function pagePattern(path: string): string | undefined {
  return matchRoutes(routeTable, path)?.at(-1)?.route.path
}

/** Whether the application has a page at the path. Navigation leaves out what a build does not have. */
export function hasPage(path: string): boolean {
  return pagePattern(path) !== '*'
}
