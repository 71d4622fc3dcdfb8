/** The system's notifications, the unread badge and the call for attention. To come: until then nothing is shown. */
import type { DesktopNotification } from '@kelva/shared/desktopBridge'
import type { DesktopContext } from './context'

export async function showNotification(_ctx: DesktopContext, _notification: DesktopNotification) {}

/** `overlay` is the drawn count for the Windows taskbar, as a picture's data address. */
export function setBadge(_ctx: DesktopContext, _count: number, _overlay: string | null) {}

export function flash(_ctx: DesktopContext) {}
