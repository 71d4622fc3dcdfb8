/** Texts that must not contain links, such as those by which players find each other. */

const LINKS = [
  /[a-z][a-z0-9+.-]*:\/\//i,
  /www\./i,
  /\b[a-z0-9-]{2,}\.(?:com|net|org|gg|io|tr|me|co|app|xyz|ly|link|tv|info|biz|site|online|ru|de|uk|eu)\b/i,
]

/** Whether a text holds an address or something that looks like one. */
export const holdsLink = (text: string): boolean => LINKS.some((link) => link.test(text))
