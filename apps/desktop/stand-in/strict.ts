/** Asked of every object, by languages and consoles rather than by the host. */
const HARMLESS = new Set(['then', 'toJSON', '__esModule', 'default', 'constructor'])

/** Whatever the stand-in lacks fails loudly: an "undefined" would let a spelling mistake pass. */
export const strict = <Members extends object>(name: string, members: Members): Members =>
  new Proxy(members, {
    get(target, key, receiver) {
      if (key in target || typeof key === 'symbol' || HARMLESS.has(key)) return Reflect.get(target, key, receiver)
      throw new Error(`The stand-in of the desktop runtime has no ${name}.${key}`)
    },
  })
