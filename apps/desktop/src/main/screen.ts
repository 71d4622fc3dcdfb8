/** Which screen or window the page may capture. To come: until then every capture is refused. */
import type { ScreenSource } from '@kelva/shared/desktopBridge'
import type { Session } from 'electron'
import type { DesktopContext } from './context'

export interface ScreenSelection {
  sourceId: string
  audio: boolean
}

export interface ScreenShare {
  sources(): Promise<ScreenSource[]>
  select(selection: ScreenSelection): void
  cancel(): void
}

export function setupScreenShare(_ctx: DesktopContext, _session: Session): ScreenShare {
  return { sources: async () => [], select() {}, cancel() {} }
}
