/** What the launcher's page shows, and what its buttons send back. */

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
  /** Also tells the host that the page is there, which then shows it the present view. */
  onState(listener: (view: SplashView) => void): () => void
  action(id: SplashActionId): void
}
