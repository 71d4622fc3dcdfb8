// The packaging of the built host for installation: see `npm run package`.
import runtime from 'electron/package.json' with { type: 'json' }

/** The program's identity in the Microsoft Store. With it the Windows package is for the Store, which signs it. */
const storeIdentity = process.env.KELVA_STORE_IDENTITY
/** The release feed. Without one the packages do not update themselves. */
const feed = storeIdentity ? undefined : process.env.KELVA_UPDATE_FEED_URL

export default {
  appId: 'app.kelva.desktop',
  productName: 'KELVA',
  electronVersion: runtime.version,
  // The name of its files on Linux and of the updater's folder.
  extraMetadata: { name: 'kelva' },
  directories: { output: 'release', buildResources: 'resources/generated' },
  // The build puts everything into one file except native modules, which come with binaries of their own.
  files: ['dist/**', 'package.json', '!node_modules/!(uiohook-napi|node-gyp-build)/**'],
  npmRebuild: false,
  extraResources: [{ from: 'resources/generated', to: 'icons' }],
  protocols: [{ name: 'KELVA', schemes: ['kelva'] }],
  publish: feed ? [{ provider: 'generic', url: feed }] : null,
  // People who take betas also get the final release after them.
  generateUpdatesFilesForAllChannels: true,
  // The program runs its own code and nothing else, whatever variables and arguments it is started with.
  electronFuses: {
    runAsNode: false,
    enableNodeOptionsEnvironmentVariable: false,
    enableNodeCliInspectArguments: false,
    onlyLoadAppFromAsar: true,
    enableEmbeddedAsarIntegrityValidation: true,
    enableCookieEncryption: true,
    grantFileProtocolExtraPrivileges: false,
  },
  // Updates are accepted only from the signer of the installed program, so a program with updates has to be signed.
  win: {
    icon: 'icon.ico',
    target: storeIdentity ? ['appx'] : ['nsis', 'portable'],
    forceCodeSigning: Boolean(feed),
  },
  appx: {
    identityName: storeIdentity,
    publisher: process.env.KELVA_STORE_PUBLISHER,
    applicationId: 'KELVA',
    languages: ['tr-TR', 'en-US'],
    backgroundColor: '#151344',
    // The first Windows whose start-up entries pass an argument on.
    minVersion: '10.0.19041.0',
    customExtensionsPath: 'resources/storeExtensions.xml',
  },
  mac: {
    icon: 'icon-1024.png',
    category: 'public.app-category.social-networking',
    // The updater needs the zip.
    target: ['dmg', 'zip'],
    forceCodeSigning: Boolean(feed),
    hardenedRuntime: true,
    entitlements: 'resources/entitlements.plist',
    entitlementsInherit: 'resources/entitlements.plist',
    extendInfo: {
      NSMicrophoneUsageDescription: 'KELVA lets others hear you in voice rooms and calls.',
      NSCameraUsageDescription: 'KELVA shows your camera in voice rooms and calls.',
    },
  },
  linux: { icon: 'icon-512.png', category: 'Network', target: ['AppImage'] },
}
