/** For one attempt, however often it is sent: the server does what belongs to a key only once. */
export const newRequestKey = (): string =>
  // Browsers offer random identifiers to pages over https only.
  crypto.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2)}`
