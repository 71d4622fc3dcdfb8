/** The data that the launcher's page shows, and the messages of its buttons. */

export type SplashActionId = 'retry' | 'continue' | 'open-anyway' | 'support' | 'download' | 'quit'

export interface SplashAction {
  id: SplashActionId
  label: string
  /** The emphasised one. */
  primary: boolean
}

export interface SplashView {
  kind: 'checking' | 'downloading' | 'installing' | 'required' | 'offline' | 'failed' | 'starting'
  title: string
  detail?: string
  /** Percent; only while downloading. */
  progress?: number
  actions: SplashAction[]
}

/** `kelvaSplash`, as the launcher's page finds it. */
export interface SplashBridge {
  /** Also reports to the host that the page is ready, which then sends it the present view. */
  onState(listener: (view: SplashView) => void): () => void
  action(id: SplashActionId): void
}
