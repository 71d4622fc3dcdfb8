/** Updates of the host from its release feed. To come: until then the host says that it cannot update itself. */
import type { UpdateState } from '@kelva/shared/desktopBridge'
import type { DesktopContext } from './context'

export interface UpdateCheckResult {
  available: boolean
  /** Only when one is available. */
  version?: string
  state: UpdateState
}

export interface Updater {
  /** Whether this installation can update itself; it never changes during a run. */
  readonly enabled: boolean
  state(): UpdateState
  /** Never fails: a failure becomes the state. */
  check(options?: { download?: boolean }): Promise<UpdateCheckResult>
  /** Starts the download of the available update, or joins the one under way. */
  download(): Promise<void>
  /** Quits into the installer of a downloaded update. */
  install(): void
  applyPrefs(): void
  startPeriodic(): void
}

export function createUpdater(ctx: DesktopContext): Updater {
  ctx.update = { phase: 'disabled', reason: 'unsupported' }
  return {
    enabled: false,
    state: () => ctx.update,
    check: async () => ({ available: false, state: ctx.update }),
    download: async () => {},
    install() {},
    applyPrefs() {},
    startPeriodic() {},
  }
}
