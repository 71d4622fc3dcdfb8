/** Returns a function that tells whether the person is still on the page of their request when the answer arrives. */
export function stillHere(): () => boolean {
  const { pathname } = window.location
  return () => window.location.pathname === pathname
}
