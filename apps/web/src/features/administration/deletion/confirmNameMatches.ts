/** Whether the typed name is exactly the community's own: nothing else prevents a deletion by mistake. */
export function confirmNameMatches(typed: string, name: string): boolean {
  return typed.trim() !== '' && typed.trim() === name.trim()
}
