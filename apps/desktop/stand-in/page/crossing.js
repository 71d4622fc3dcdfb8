/**
 * What the scopes of the page and of the bridge script exchange: data as copies, functions as functions that call them,
 * promises as promises. Neither scope ever has an object of the other. Both run this text first.
 */
// biome-ignore lint/correctness/noUnusedVariables: used by the texts behind this one
function crossing(own, other) {
  const functions = []
  const promises = new Map()
  let answer

  const say = (what, detail) => dispatchEvent(new CustomEvent(`${other}:${what}`, { detail }))
  const hear = (what, listener) => addEventListener(`${own}:${what}`, (event) => listener(event.detail))

  const settle = (promise, ok) => (value) => say('settled', { promise, ok, value: pack(ok ? value : String(value)) })

  function pack(value) {
    if (typeof value === 'function') return { call: functions.push(value) - 1 }
    if (value instanceof Promise) {
      const promise = functions.push(value) - 1
      value.then(settle(promise, true), (error) => settle(promise, false)(error?.message ?? error))
      return { promise }
    }
    if (Array.isArray(value)) return { list: value.map(pack) }
    if (typeof value !== 'object' || value === null) return { value }
    return { fields: Object.entries(value).map(([name, field]) => [name, pack(field)]) }
  }

  function unpack({ call, promise, list, fields, value }) {
    if (call !== undefined) return (...args) => invoke(call, args)
    if (promise !== undefined) return new Promise((resolve, reject) => promises.set(promise, { resolve, reject }))
    if (list) return list.map(unpack)
    return fields ? Object.freeze(Object.fromEntries(fields.map(([name, field]) => [name, unpack(field)]))) : value
  }

  function invoke(call, args) {
    say('call', { call, args: args.map(pack) })
    const { error, result } = answer
    if (error) throw new Error(error)
    return unpack(result)
  }

  hear('call', ({ call, args }) => {
    try {
      say('answer', { result: pack(functions[call](...args.map(unpack))) })
    } catch (error) {
      say('answer', { error: String(error.message) })
    }
  })
  hear('answer', (detail) => {
    answer = detail
  })
  hear('settled', ({ promise, ok, value }) => {
    const { resolve, reject } = promises.get(promise)
    promises.delete(promise)
    if (ok) resolve(unpack(value))
    else reject(new Error(unpack(value)))
  })

  return { say, hear, pack, unpack }
}
