import type { ComponentType } from 'react'

/** What waits in the background of every signed-in page: global dialogs, and listeners to events. */
const HOSTS: readonly ComponentType[] = []

/** Loaded and mounted once the first page stands. */
export function DeferredHosts() {
  return HOSTS.map((Host, index) => <Host key={index} />)
}
