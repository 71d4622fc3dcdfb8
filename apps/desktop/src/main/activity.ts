/** Which game runs, and whether anybody is at the computer. To come: until then nothing is noticed. */
import type { DetectedGame } from '@kelva/shared/desktopBridge'
import type { DesktopContext } from './context'

export interface ActivityWatcher {
  current(): DetectedGame | null
  /** Looks again with the current preferences. */
  refresh(): void
  dispose(): void
}

export function startActivity(ctx: DesktopContext): ActivityWatcher {
  return { current: () => ctx.game, refresh() {}, dispose() {} }
}
