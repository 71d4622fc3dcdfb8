/** What the user hides while other people watch their screen. */
import { useGatewayStore } from '../realtime/store'

const HIDDEN = '•'
const HIDDEN_MIN = 6
const INVITE_LINK = /^(.*\/invite\/)([^/?#]+)(.*)$/s

export function useStreamerMode(): boolean {
  return useGatewayStore((state) => state.settings?.streamerMode ?? false)
}

/** The link with its code unreadable; a text that is no invite link is hidden whole. */
export function maskInviteLink(text: string): string {
  const [, start = '', code = text, rest = ''] = INVITE_LINK.exec(text) ?? []
  return start + HIDDEN.repeat(Math.max(HIDDEN_MIN, code.length)) + rest
}
