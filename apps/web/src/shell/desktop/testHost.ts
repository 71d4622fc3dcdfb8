/** For tests: imported first, it gives the page a desktop host before any other module looks for one. */
import { placeDesktopHost } from '../../../../../e2e/hostStandIns'

placeDesktopHost()
