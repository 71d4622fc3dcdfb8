/** The tint of initials. It has no framework around it, since the desktop's small windows use it too. */

const HUE_ROTATIONS = [0, -35, -70, -110, 45, 115]

/** A stable number for a text: the same in every window and on every device. */
export function hashString(text: string): number {
  let hash = 0x811c9dc5
  for (let i = 0; i < text.length; i += 1) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193)
  // The low bits alone spread short identifiers unevenly.
  return (hash ^ (hash >>> 15)) >>> 0
}

/** How far the brand gradient behind someone's initials is turned, as a CSS angle. */
export const hueRotationFor = (id: string): string => `${HUE_ROTATIONS[hashString(id) % HUE_ROTATIONS.length] ?? 0}deg`
