/**
 * The host's entry: does what the runtime accepts only before it is ready, in this order. Only one process at a time
 * uses a person's files; a second one passes its link on and ends without touching them.
 */
import { join, resolve } from 'node:path'
import { app, protocol } from 'electron'
import { APP_SCHEME } from './appProtocol'
import { boot } from './boot'
import { createContext } from './createContext'
import { createDeepLinks } from './deepLinks'
import { relaunch } from './lifecycle'
import { log } from './log'
import { deepLinkFromArgv } from './startArgs'

const NAME = 'KELVA'
const STORE_USER_DATA_DIR = 'KELVA-Store'
const WINDOWS_APP_ID = 'app.kelva.desktop'

protocol.registerSchemesAsPrivileged([
  {
    scheme: APP_SCHEME,
    privileges: {
      standard: true,
      secure: true,
      supportFetchAPI: true,
      corsEnabled: true,
      stream: true,
      codeCache: true,
    },
  },
])
app.setName(NAME)

const isStoreInstall = process.platform === 'win32' && process.windowsStore === true
const chosenFolder = process.env.KELVA_USER_DATA_DIR
if (chosenFolder) app.setPath('userData', resolve(chosenFolder))
else if (isStoreInstall) app.setPath('userData', join(app.getPath('appData'), STORE_USER_DATA_DIR))

if (app.requestSingleInstanceLock()) start()
else app.quit()

function start() {
  const ctx = createContext(isStoreInstall)
  // Otherwise the runtime would show the error's stack in a dialog, and continue all the same.
  for (const kind of ['uncaughtException', 'unhandledRejection'] as const) {
    process.on(kind, (error: unknown) => log.error('unexpected error', error))
  }
  if (!ctx.hardwareAccelerationActive) app.disableHardwareAcceleration()
  if (process.platform === 'win32' && !isStoreInstall) app.setAppUserModelId(WINDOWS_APP_ID)

  const links = createDeepLinks(ctx)
  app.on('second-instance', (_event, args) => {
    const link = deepLinkFromArgv(args)
    if (ctx.quitting) {
      // The second process has ended in favour of this one, which is about to end itself.
      relaunch(ctx, link)
      return
    }
    ctx.showMain()
    links.handleDeepLink(link)
  })
  app.on('open-url', (event, link) => {
    event.preventDefault()
    ctx.showMain()
    links.handleDeepLink(link)
  })
  links.handleDeepLink(deepLinkFromArgv(process.argv))

  app
    .whenReady()
    .then(() => boot(ctx, links))
    .catch((error) => {
      // A host that started only in part would keep the lock, and every later start would lead to it.
      log.error('the host could not start', error)
      app.exit(1)
    })
}
