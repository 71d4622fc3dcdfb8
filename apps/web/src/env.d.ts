/// <reference types="vite/client" />

/** The short commit identifier of the build. */
declare const __BUILD_COMMIT__: string
/** When the build was made, in ms since 1970. */
declare const __BUILT_AT__: number

/** Server locations of the build; without them everything is found where the page comes from. */
interface ImportMetaEnv {
  readonly VITE_API_URL?: string
  readonly VITE_GATEWAY_URL?: string
  readonly VITE_SITE_URL?: string
  /** The public origin of the web application, for links made where the page itself has none. */
  readonly VITE_APP_URL?: string
  /** The e-mail address of the platform's operator. */
  readonly VITE_CONTACT_EMAIL?: string
  /** Joined by commas: hosts of other chat services, whose invite links the rules of communities know too. */
  readonly VITE_INVITE_HOSTS?: string
}
