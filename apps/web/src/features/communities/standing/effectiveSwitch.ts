/** The state of a switch: off when locked, else the user's choice, else the default. */
export function effectiveSwitch(choice: boolean | null, fallback: boolean, isLocked: boolean): boolean {
  return !isLocked && (choice ?? fallback)
}
