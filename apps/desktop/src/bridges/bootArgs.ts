/** The data that the host passes to the main window's bridge script, as an argument of the page's process. */

export const BOOT_ARG = '--kelva-boot='

export interface DesktopBootArgs {
  version: string
  apiUrl: string
  gatewayUrl: string
  siteUrl: string
  /** Pages from elsewhere get no bridge. */
  allowedOrigins: readonly string[]
}

export function bootArgs(args: readonly string[]): DesktopBootArgs | null {
  try {
    const text = args.find((argument) => argument.startsWith(BOOT_ARG))?.slice(BOOT_ARG.length)
    return text ? JSON.parse(decodeURIComponent(text)) : null
  } catch {
    return null
  }
}
