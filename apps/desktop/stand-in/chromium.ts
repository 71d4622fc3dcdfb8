/** The browser whose pages are the windows, over its debugging pipe. It ends with this process, however that ends. */
import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
import type { CDPSession } from 'playwright-core'
import { findChromium } from '../../../scripts/prepare.mjs'

/** The debugging session of one page, or of the browser itself. */
export type Session = Pick<CDPSession, 'send' | 'on'>

interface Message {
  id?: number
  sessionId?: string
  method?: string
  params?: unknown
  result?: unknown
  error?: { message: string }
}

const FLAGS = [
  '--headless',
  '--no-sandbox',
  '--no-startup-window',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
  '--force-prefers-reduced-motion',
  '--lang=tr-TR',
  // A microphone that beeps and a camera that counts. Whether a page gets them is the host's answer.
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
]

/** A browser that has not ended within this time is killed. */
const CLOSE_MS = 10_000

export class Chromium {
  /** Where tests find the pages. */
  endpoint = ''
  private readonly sessions = new Map<string | undefined, EventEmitter>()
  private readonly waiting = new Map<number, (answer: Pick<Message, 'result' | 'error'>) => void>()
  private lastId = 0
  readonly browser = this.session()

  private constructor(private readonly process: ChildProcess) {
    this.read(process.stdio[4] as Readable)
  }

  /** Every host name below `localhost` leads to that port. */
  static async start(profile: string, port: number): Promise<Chromium> {
    const flags = [
      ...FLAGS,
      `--user-data-dir=${profile}`,
      // Nothing leaves this computer, not even a window that a page opens and the host refuses.
      `--host-resolver-rules=MAP *.localhost:80 127.0.0.1:${port}, MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost`,
      '--remote-debugging-pipe',
      '--remote-debugging-port=0',
    ]
    // Loaded only if no other browser was found, since it takes longer than all the rest.
    const program = findChromium() ?? (await import('playwright-core')).chromium.executablePath()
    const process = spawn(program, flags, { stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'] })
    const browser = new Chromium(process)
    let said = ''
    for await (const part of process.stderr!) {
      said += part
      browser.endpoint = /ws:\/\/\S+/.exec(said)?.[0] ?? ''
      if (browser.endpoint) return browser
    }
    throw new Error(`The browser did not start: ${said}`)
  }

  /** The session of a page that was attached to, or of the browser. */
  session(id?: string): Session {
    const events = new EventEmitter()
    this.sessions.set(id, events)
    const send = (method: string, params: unknown = {}) => this.send(method, params, id)
    return { send, on: events.on.bind(events) } as unknown as Session
  }

  async close(): Promise<void> {
    // The browser may already have ended by itself, with its last page.
    if (this.process.exitCode !== null || this.process.signalCode !== null) return
    const ended = new Promise((resolve) => this.process.once('exit', resolve))
    const impatient = setTimeout(() => this.process.kill('SIGKILL'), CLOSE_MS)
    this.browser.send('Browser.close').catch(() => {})
    await ended
    clearTimeout(impatient)
  }

  private send(method: string, params: unknown, sessionId?: string) {
    const id = ++this.lastId
    const input = this.process.stdio[3] as Writable
    input.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    return new Promise((resolve, reject) =>
      this.waiting.set(id, ({ result, error }) => {
        if (error) reject(new Error(`${method}: ${error.message}`))
        else resolve(result)
      }),
    )
  }

  private read(output: Readable) {
    let rest = ''
    output.setEncoding('utf8').on('data', (text: string) => {
      const messages = (rest + text).split('\0')
      rest = messages.pop() ?? ''
      for (const message of messages) this.receive(JSON.parse(message))
    })
  }

  private receive({ id, sessionId, method, params, result, error }: Message) {
    if (id === undefined) {
      this.sessions.get(sessionId)?.emit(method!, params)
      return
    }
    this.waiting.get(id)?.({ result, error })
    this.waiting.delete(id)
  }
}
