/**
 * The global scope of the bridge script, separate from the page's own. The script finds only what the runtime gives a
 * sandboxed one: one module, a few facts about the process, and the page's address in the host.
 */
// biome-ignore lint/correctness/noUnusedVariables: called by the text behind this one
function startBridge({ addresses, argv, platform, versions }, script) {
  const page = crossing('bridge', 'page')
  const listeners = new Map()
  const answers = new Map()
  let lastId = 0

  // Throws, as the runtime does, for what cannot be copied.
  const tell = (message) => globalThis.toHost(JSON.stringify(structuredClone(message)))
  const ask = (message) => {
    const id = ++lastId
    tell({ ...message, id })
    return new Promise((resolve, reject) => answers.set(id, { resolve, reject }))
  }
  globalThis.fromHost = ({ id, error, value, channel, args, focused }) => {
    if (focused !== undefined) {
      page.say('focus', focused)
      return
    }
    if (id === undefined) {
      for (const listener of [...(listeners.get(channel) ?? [])]) listener({ senderId: 0 }, ...args)
      return
    }
    const { resolve, reject } = answers.get(id)
    answers.delete(id)
    if (error === undefined) resolve(value)
    else reject(new Error(error))
  }

  const offers = []
  const strict = (name, members) =>
    new Proxy(members, {
      get(target, key) {
        if (key in target || typeof key === 'symbol') return target[key]
        throw new Error(`${name}.${key} is not there for a sandboxed bridge script`)
      },
    })
  const modules = {
    electron: strict('electron', {
      ipcRenderer: strict('ipcRenderer', {
        send: (channel, ...args) => tell({ kind: 'send', channel, args }),
        invoke: (channel, ...args) => ask({ kind: 'invoke', channel, args }),
        on: (channel, listener) => listeners.set(channel, [...(listeners.get(channel) ?? []), listener]),
        off: (channel, listener) =>
          listeners.set(
            channel,
            (listeners.get(channel) ?? []).filter((other) => other !== listener),
          ),
      }),
      contextBridge: strict('contextBridge', {
        exposeInMainWorld(name, api) {
          offers.push({ name, api: page.pack(api) })
          page.say('offers', offers)
        },
      }),
    }),
  }
  const require = (name) => {
    if (modules[name]) return modules[name]
    throw new Error(`module not found: ${name}`)
  }

  // The host decides what the page may use of the computer.
  const permissions = page.pack((permission, details) => ask({ kind: 'permission', permission, details }))
  const capture = page.pack((wanted) => ask({ kind: 'capture', ...wanted }))
  page.hear('ready', () => {
    page.say('computer', { permissions, capture })
    page.say('offers', offers)
  })
  page.say('computer', { permissions, capture })

  const [outside, origin] = addresses
  const process = strict('process', { argv, platform, versions, type: 'renderer', sandboxed: true, env: {} })
  const address = { origin: location.origin === outside ? origin : location.origin }
  script(require, process, strict('location', address), {}, {})
}
