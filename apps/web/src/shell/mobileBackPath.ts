/** The page that the back button of a phone opens, or null when only the history knows. */
export function mobileBackPath(address: string): string | null {
  const [path = ''] = address.split('?')
  const [area, first, second, third] = path.split('/').filter(Boolean)
  if (first === undefined) return null
  if (area === 'messages' || area === 'settings' || area === 'discover' || area === 'arena') return `/${area}`
  if (area !== 'c') return null

  const community = `/c/${first}`
  switch (second) {
    case undefined:
      return '/communities'
    case 'events':
    case 'boards':
      return third === undefined ? community : `${community}/${second}`
    case 'channels':
    case 'settings':
      return community
    default:
      return third === 'threads' ? `${community}/${second}` : `${community}?tab=channels`
  }
}
