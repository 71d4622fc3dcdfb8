const MAX_IN_APP_PATH = 512

/**
 * One slash and no second one: browsers read "//" and "/\" as the start of another site's address, and they drop tabs
 * and line feeds before they look.
 */
export const LOCAL_PATH = /^\/(?![/\\])[^\s\p{Cc}]*$/u

/** Whether a text from outside (a push message, a link, an event) may be opened in the application. */
export const isInAppPath = (text: string): boolean => text.length <= MAX_IN_APP_PATH && LOCAL_PATH.test(text)
