/** The non-empty strings among the parts, joined to one class attribute. */
export const joinClassNames = (...parts: unknown[]): string =>
  parts.filter((part) => typeof part === 'string' && part !== '').join(' ')
