import type { Breadcrumb, ErrorEvent } from '@sentry/browser'

const SENSITIVE_HEADER_PATTERN =
  /^(authorization|cookie|set-cookie|x-forwarded-for|x-real-ip|forwarded|x-device-token|.*token.*)$/i

/** An address without its query and fragment, which may hold a token, and without people's names and invite codes. */
const scrubAddress = (address: string) =>
  address
    .replace(/[?#].*$/s, '')
    .replace(/\/(u|users\/username)\/[^/]+/, '/$1/:username')
    .replace(/\/(invites?)\/[^/]+/, '/$1/:code')

/** Removes everything from a report that could identify or sign in a person, except the user's identifier. */
export function scrubErrorEvent(event: ErrorEvent): ErrorEvent {
  const { request, user, breadcrumbs } = event
  const scrubbed = { ...event }
  if (request) {
    const { query_string: _query, cookies: _cookies, data: _data, ...rest } = request
    const headers = Object.entries(rest.headers ?? {})
      .filter(([name]) => !SENSITIVE_HEADER_PATTERN.test(name))
      // The page before this one may have been opened by a link with a token.
      .map(([name, value]) => [name, /^referer$/i.test(name) ? scrubAddress(value) : value])
    scrubbed.request = {
      ...rest,
      ...(rest.url !== undefined && { url: scrubAddress(rest.url) }),
      headers: Object.fromEntries(headers),
    }
  }
  if (user) scrubbed.user = { id: user.id }
  if (breadcrumbs) scrubbed.breadcrumbs = breadcrumbs.map(scrubBreadcrumb)
  return scrubbed
}

/** What an element is called often names a person. The pattern ends where the next part of the element's description begins. */
const SPOKEN_ATTRIBUTES = /\[(?:aria-label|title|alt)=".*?"\](?=\[| > |$)/gs

export function scrubBreadcrumb(breadcrumb: Breadcrumb): Breadcrumb {
  const message = breadcrumb.message?.replace(SPOKEN_ATTRIBUTES, '')
  const scrubbed = message === undefined ? breadcrumb : { ...breadcrumb, message }
  if (!breadcrumb.data) return scrubbed
  const data = { ...breadcrumb.data }
  for (const field of ['url', 'from', 'to']) {
    if (typeof data[field] === 'string') data[field] = scrubAddress(data[field])
  }
  return { ...scrubbed, data }
}
