/** Read by JavaScript itself and by consoles, not by the host. */
const HARMLESS = new Set(['then', 'toJSON', '__esModule', 'default', 'constructor'])

/** Using anything that the simulated runtime lacks throws: as "undefined", a spelling mistake would go unnoticed. */
export const strict = <Members extends object>(name: string, members: Members): Members =>
  new Proxy(members, {
    get(target, key, receiver) {
      if (key in target || typeof key === 'symbol' || HARMLESS.has(key)) return Reflect.get(target, key, receiver)
      throw new Error(`The stand-in of the desktop runtime has no ${name}.${key}`)
    },
  })
