import { WEB_APP_ORIGIN } from '../../core/host/config'
import { isInAppPath } from '../../core/routes/inAppPath'

const MAX_LENGTH = 512
/** The pages whose links the phone systems hand to the app. */
const OPENED_BY_APP = /^\/(?:invite|c|messages|u|cinema)\/\S+$/

/** The in-app path of a link to the web application; null for every other address. */
export function parseWebLink(link: string, appOrigin = WEB_APP_ORIGIN): string | null {
  if (link.length > MAX_LENGTH || !URL.canParse(link)) return null
  const { origin, username, password, pathname, search } = new URL(link)
  if (origin !== new URL(appOrigin).origin || username || password) return null
  if (!OPENED_BY_APP.test(pathname) || pathname.includes('//')) return null
  const path = pathname + search
  return isInAppPath(path) ? path : null
}
