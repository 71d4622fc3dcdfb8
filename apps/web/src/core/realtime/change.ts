import type { GatewayState } from './store'

/** The parts of the state that are records by identifier. */
export type StateMap = {
  [Key in keyof GatewayState]: GatewayState[Key] extends Record<string, unknown> ? Key : never
}[keyof GatewayState]

/**
 * Collects what one event writes. A map is copied on the first write to it and never again, the others keep their
 * identity, and a change without any write yields the state it started from.
 */
export class StateChange<State extends GatewayState = GatewayState> {
  private next: State | null = null
  private readonly copied = new Set<StateMap>()

  constructor(private readonly before: State) {}

  /** The state as changed so far; for reading only. */
  get state(): Readonly<State> {
    return this.next ?? this.before
  }

  set<Key extends keyof GatewayState>(key: Key, value: GatewayState[Key]): void {
    if (Object.is(this.state[key], value)) return
    this.next ??= { ...this.before }
    this.next[key] = value as State[Key]
  }

  put<Key extends StateMap>(key: Key, id: string, value: GatewayState[Key][string]): void {
    this.writable(key)[id] = value
  }

  remove(key: StateMap, id: string): void {
    if (id in this.state[key]) delete this.writable(key)[id]
  }

  private writable<Key extends StateMap>(key: Key): Record<string, GatewayState[Key][string]> {
    if (!this.copied.has(key)) {
      this.copied.add(key)
      this.set(key, copyOf(this.state[key]))
    }
    return this.state[key] as Record<string, GatewayState[Key][string]>
  }
}

/**
 * An empty map by identifier. Identifiers come from addresses too, and what is asked for under a word such as
 * "constructor" must not be found on the prototype that other objects have.
 */
export const emptyMap = <Value>(): Record<string, Value> => Object.create(null)

/** Takes half the time of spread syntax for maps of thousands of entries, and every message copies one. */
function copyOf<Map extends Record<string, unknown>>(map: Map): Map {
  const copy = emptyMap<unknown>()
  for (const id in map) copy[id] = map[id]
  return copy as Map
}
