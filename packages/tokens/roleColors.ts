/** The colours offered for roles, rail folders and board labels; each names the theme's custom property. */
export const ROLE_COLORS = [
  'role-violet',
  'role-blue',
  'role-cyan',
  'role-mint',
  'role-amber',
  'role-coral',
  'role-rose',
  'role-slate',
] as const

export type RoleColor = (typeof ROLE_COLORS)[number]

export const isRoleColor = (color: string): color is RoleColor => (ROLE_COLORS as readonly string[]).includes(color)

const OWN_COLOR = /^(#[0-9a-f]{6}|transparent)$/i

/** The CSS colour of a role colour. The value comes from the server, so an unknown one counts as absent. */
export function roleColorVar(color: string | null | undefined, fallback: string): string
export function roleColorVar(color: string | null | undefined, fallback?: string): string | undefined
export function roleColorVar(color: string | null | undefined, fallback?: string): string | undefined {
  if (!color) return fallback
  if (isRoleColor(color)) return `var(--${color})`
  return OWN_COLOR.test(color) ? color : fallback
}
