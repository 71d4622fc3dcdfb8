/** What a switch shows: off for good when locked, else the user's choice, else the default. */
export function effectiveSwitch(choice: boolean | null, fallback: boolean, isLocked: boolean): boolean {
  return !isLocked && (choice ?? fallback)
}
