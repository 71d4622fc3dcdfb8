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
    if (!(id in this.state[key])) return
    const map = this.writable(key)
    if (layers.has(map)) {
      // An entry deleted in this layer would still show from the one below, so the map is copied.
      const whole = copyOf(map)
      delete whole[id]
      this.set(key, whole as GatewayState[typeof key])
    } else {
      delete map[id]
    }
  }

  private writable<Key extends StateMap>(key: Key): Record<string, GatewayState[Key][string]> {
    if (!this.copied.has(key)) {
      this.copied.add(key)
      this.set(key, key === 'channels' ? layerOn(this.state[key]) : copyOf(this.state[key]))
    }
    return this.state[key] as Record<string, GatewayState[Key][string]>
  }
}

/**
 * An empty map by identifier, without a prototype: identifiers also come from addresses, and a word such as
 * "constructor" must not find anything.
 */
export const emptyMap = <Value>(): Record<string, Value> => Object.create(null)

/** Makes the type of a layered map. Spreading one results in a plain record, which does not have this type. */
declare class Layered {
  private readonly layers: object
}

/**
 * A map whose data may be in several layers (see `layerOn`). Look-ups, `in` and `for … in` see everything.
 * `Object.values` and similar functions see only the latest changes, so the compiler refuses them.
 */
export type LayeredMap<Value> = Layered & Record<string, Value>

interface NotListable {
  /** List channels through `channelsOfCommunity`. */
  isLayered: true
}

declare global {
  interface ObjectConstructor {
    keys(map: Layered): NotListable
    values(map: Layered): NotListable
    entries(map: Layered): NotListable
  }
}

/** From this size on a map is not copied for a change; the change is put into a layer above it. */
const LARGE_MAP = 2000
const LAYER_LIMIT = 500

const largeMaps = new WeakSet<object>()
/** The whole map below each layer. */
const layers = new WeakMap<object, object>()

/**
 * A map to write to that reads like `map`. Every message changes one channel, and the largest accounts have 50,000:
 * there the new map holds only what changed lately and inherits the rest.
 */
function layerOn<Map extends Record<string, unknown>>(map: Map): Map {
  const below = layers.get(map)
  const changed = below ? Object.keys(map) : []
  if ((below || largeMaps.has(map)) && changed.length < LAYER_LIMIT) {
    const layer = Object.create(below ?? map)
    for (const id of changed) layer[id] = map[id]
    layers.set(layer, below ?? map)
    return layer
  }
  const copy = copyOf(map)
  if (Object.keys(copy).length >= LARGE_MAP) largeMaps.add(copy)
  return copy
}

/** Takes half the time of spread syntax for maps of thousands of entries, and every message copies one. */
function copyOf<Map extends Record<string, unknown>>(map: Map): Map {
  const copy = emptyMap<unknown>()
  for (const id in map) copy[id] = map[id]
  return copy as Map
}
