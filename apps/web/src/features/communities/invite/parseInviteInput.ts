const LINK_END = /invite\/([a-z0-9]{4,32})(?:[/?#].*)?$/i
const CODE = /^[a-z0-9]{4,32}$/i

/** The code in a pasted invite link or code, or null. */
export function parseInviteInput(text: string): string | null {
  const pasted = text.trim()
  const code = LINK_END.exec(pasted)?.[1] ?? pasted
  return CODE.test(code) ? code : null
}
