/** The pages whose links the phone apps open. They recognise the same ones. */
const APP_PATHS = ['/invite/*', '/c/*', '/messages/*', '/u/*', '/cinema/*']

export interface PhoneAppIdentities {
  /** The maker's team and the app's bundle identifier, joined by a dot. */
  KELVA_IOS_APP_ID?: string
  KELVA_ANDROID_PACKAGE?: string
  /** SHA-256 fingerprints of the signing certificates, separated by commas. */
  KELVA_ANDROID_FINGERPRINTS?: string
}

/** The files by which phones let the apps open the site's links. Without an identity a file names no app. */
export function linkAssociations(identities: PhoneAppIdentities): Record<string, string> {
  const { KELVA_IOS_APP_ID: appId, KELVA_ANDROID_PACKAGE: packageName } = identities
  const fingerprints = identities.KELVA_ANDROID_FINGERPRINTS?.split(',').flatMap((text) => text.trim() || [])
  if (packageName && !fingerprints?.length) {
    throw new Error('KELVA_ANDROID_PACKAGE needs KELVA_ANDROID_FINGERPRINTS: without them no link opens in the app.')
  }
  const apple = {
    applinks: { details: appId ? [{ appIDs: [appId], components: APP_PATHS.map((path) => ({ '/': path })) }] : [] },
  }
  const android = packageName
    ? [
        {
          relation: ['delegate_permission/common.handle_all_urls'],
          target: {
            namespace: 'android_app',
            package_name: packageName,
            sha256_cert_fingerprints: fingerprints,
          },
        },
      ]
    : []
  return {
    '.well-known/apple-app-site-association': JSON.stringify(apple),
    '.well-known/assetlinks.json': JSON.stringify(android),
  }
}
