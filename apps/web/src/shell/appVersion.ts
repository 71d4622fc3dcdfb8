import manifest from '../../package.json'

/** The web application's own package record: its version, and the packages it is built from. */
export const WEB_PACKAGE_MANIFEST = manifest
export const APP_VERSION = manifest.version
