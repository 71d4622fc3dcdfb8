/** Whether the typed name is the community's own to the last character: it stands between one press and the end. */
export function confirmNameMatches(typed: string, name: string): boolean {
  return typed.trim() !== '' && typed.trim() === name.trim()
}
