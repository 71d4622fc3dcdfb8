/** Information that the user hides while other people watch their screen. */
import { useGatewayStore } from '../realtime/store'

const HIDDEN = '•'
const HIDDEN_MIN = 6
const INVITE_LINK = /^(.*\/invite\/)([^/?#]+)(.*)$/s

export function useStreamerMode(): boolean {
  return useGatewayStore((state) => state.settings?.streamerMode ?? false)
}

const bullets = (length: number, least: number, most: number) => HIDDEN.repeat(Math.min(most, Math.max(least, length)))

/** The address with its first part unreadable, so that its owner still knows it; with `hideAll` the domain too. */
export function maskEmail(address: string, hideAll = false): string {
  const at = address.lastIndexOf('@')
  const [name, domain] = at > 0 ? [address.slice(0, at), address.slice(at + 1)] : [address, '']
  return hideAll ? `${HIDDEN.repeat(4)}@${bullets(domain.length, 4, 10)}` : `${bullets(name.length, 3, 8)}@${domain}`
}

/** The link with its code unreadable; a text that is no invite link is hidden whole. */
export function maskInviteLink(text: string): string {
  const [, start = '', code = text, rest = ''] = INVITE_LINK.exec(text) ?? []
  return start + HIDDEN.repeat(Math.max(HIDDEN_MIN, code.length)) + rest
}
