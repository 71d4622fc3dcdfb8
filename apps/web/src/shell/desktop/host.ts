import { desktopBridge } from '../../core/host/config'

/** The host whose main window shows this page; null in a browser and in the phone apps. */
export const desktopHost = desktopBridge
