/** What is left of a field's text once the server has what was sent from it: only what was typed meanwhile. */
export const typedSince = (sent: string, text: string): string =>
  text.startsWith(sent) ? text.slice(sent.length).trimStart() : text
