/** The non-empty strings among the parts, joined to one class attribute. */
export function joinClassNames(...parts: unknown[]): string {
  return parts.filter((part) => typeof part === 'string' && part !== '').join(' ')
}
