/** The options that the host reads from a command line, its own or that of another start. */
import { DEEP_LINK_SCHEME } from '@kelva/shared/deepLinks'

/** The host passes this to itself when it starts at login and is to stay out of sight. */
export const HIDDEN_ARG = '--hidden'
/** Passed by the Store's start-up entry, and by entries of others. Such a start hides only if the person wants that. */
const LOGIN_ITEM_ARG = '--login-item'

const isDeepLink = (argument: string) => argument.toLowerCase().startsWith(`${DEEP_LINK_SCHEME}:`)

export const deepLinkFromArgv = (args: readonly string[]): string | null => args.find(isDeepLink) ?? null

export const startsHidden = (args: readonly string[], startMinimized: boolean) =>
  args.includes(HIDDEN_ARG) || (startMinimized && args.includes(LOGIN_ITEM_ARG))

/** After a restart the person wants to see the application, and not to open an old link again. */
export const relaunchArgs = (args: readonly string[]) =>
  args.filter((argument) => argument !== HIDDEN_ARG && argument !== LOGIN_ITEM_ARG && !isDeepLink(argument))
