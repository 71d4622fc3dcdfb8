/** Tells, when an answer has come, whether the person is still on the page on which they asked. */
export function stillHere(): () => boolean {
  const { pathname } = window.location
  return () => window.location.pathname === pathname
}
