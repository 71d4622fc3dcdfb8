/** Joins the class names that apply; whatever is no text or empty is left out. */
export function joinClassNames(...parts: unknown[]): string {
  return parts.filter((part) => typeof part === 'string' && part !== '').join(' ')
}
