import manifest from '../../package.json'

export const APP_VERSION = manifest.version
export const BUILD_SHA = __BUILD_COMMIT__.slice(0, 7)
/** In ms since 1970. */
export const BUILT_AT = __BUILT_AT__

/** The packages that the application uses. Packages of its own workspace have no version. */
export const BUNDLED_DEPENDENCIES = Object.entries<string>(manifest.dependencies)
  .filter(([, version]) => !version.startsWith('workspace:'))
  .map(([name, version]) => ({ name, version }))
  .sort((a, b) => a.name.localeCompare(b.name))
