/** Journeys through the real desktop host: its own program, with a simulated runtime. */
import { type ChildProcess, spawn } from 'node:child_process'
import { closeSync, mkdtempSync, openSync, readFileSync, rmSync } from 'node:fs'
import { createServer, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import type { DesktopBridge } from '@kelva/shared/desktopBridge'
import { type Browser, chromium, type Page } from '@playwright/test'
import { COMPUTER_VARIABLE, type Computer } from '../apps/desktop/stand-in/computer'
import type { Hands } from '../apps/desktop/stand-in/hands'
import { SAMPLE_PASSWORD } from '../sandbox/src/index'
import { ROOT } from '../scripts/prepare.mjs'
import { test as base, expect, watchFaults } from './platform'

declare global {
  interface Window {
    kelvaDesktop?: DesktopBridge
  }
}

const START_MS = 60_000
const START = ['--import', 'tsx', 'apps/desktop/stand-in/run.ts']

type Asked<Act> = Act extends (...args: infer Args) => infer Answer
  ? (...args: Args) => Promise<Awaited<Answer>>
  : never

function isAlive(pid: number): boolean {
  try {
    return pid > 0 && process.kill(pid, 0)
  } catch {
    return false
  }
}

/** One run of the host. */
export class RunningHost {
  version = ''
  private pid = 0
  /** Resolves when the program has ended. */
  readonly ended: Promise<void>
  /** What a person or the system does outside the pages. */
  readonly hands = new Proxy({} as { [Name in keyof Hands]: Asked<Hands[Name]> }, {
    get: (_, hand) => (hand === 'then' ? undefined : (...args: unknown[]) => this.ask(String(hand), args)),
  })
  /** What the strict policy refused to the pages. */
  refused: string[][] = []
  private browser?: Promise<Browser>
  private readonly waiting = new Map<number, (answer: { value?: unknown; error?: string }) => void>()
  private lastId = 0

  constructor(private readonly socket: Socket) {
    this.ended = new Promise((resolve) => socket.on('close', () => resolve()))
  }

  async introduced(): Promise<this> {
    await new Promise<void>((resolve) =>
      createInterface(this.socket).on('line', (line) => {
        const { id, version, pid, ...answer } = JSON.parse(line)
        if (!version) return this.waiting.get(id)?.(answer)
        Object.assign(this, { version, pid })
        resolve()
      }),
    )
    return this
  }

  /** The page of a window by a part of its address; the main window's without one. */
  async page(address = 'kelva.localhost/'): Promise<Page> {
    this.browser ??= this.hands.pages().then((endpoint) => chromium.connectOverCDP(endpoint))
    const browser = await this.browser
    if (!this.refused.length) this.refused = browser.contexts().map(watchFaults)
    const pages = () => browser.contexts().flatMap((context) => context.pages())
    const found = () => pages().find((page) => page.url().includes(address))
    await expect.poll(() => found() !== undefined, { timeout: START_MS }).toBe(true)
    return found()!
  }

  /** The system asks the program to end. */
  async quit() {
    await this.hands.quit()
    await this.ended
  }

  /** Without a test the program ends by itself. */
  async close() {
    this.socket.destroy()
    while (isAlive(this.pid)) await new Promise((resolve) => setTimeout(resolve, 50))
  }

  private ask(hand: string, args: unknown[]) {
    const id = ++this.lastId
    return new Promise((resolve, reject) => {
      this.waiting.set(id, ({ value, error }) => (error ? reject(new Error(error)) : resolve(value)))
      this.socket.write(`${JSON.stringify({ id, hand, args })}\n`)
    })
  }
}

/** A computer with the program on it, empty at first. */
export class DesktopComputer {
  readonly folder = mkdtempSync(join(tmpdir(), 'kelva-computer-'))
  /** The output of the program, for looking into failures. */
  readonly said = join(this.folder, 'said.txt')
  private readonly output = openSync(this.said, 'a')
  private readonly processes: ChildProcess[] = []
  private readonly hosts: RunningHost[] = []
  private readonly arrivals: RunningHost[] = []
  private readonly server = createServer((socket) => {
    const host = new RunningHost(socket)
    this.hosts.push(host)
    host.introduced().then(() => this.arrivals.push(host))
  })

  constructor(private readonly environment: NodeJS.ProcessEnv) {
    this.server.listen(join(this.folder, 'test.sock'))
  }

  /** Starts the program, as a click on its icon does. */
  launch(args: string[] = [], environment: NodeJS.ProcessEnv = {}, facts: Partial<Computer> = {}): ChildProcess {
    const child = spawn(process.execPath, [...START, ...args], {
      stdio: ['ignore', this.output, this.output],
      env: {
        ...process.env,
        ...this.environment,
        ...environment,
        [COMPUTER_VARIABLE]: JSON.stringify(this.facts(facts)),
      },
    })
    this.processes.push(child)
    return child
  }

  /** A newer release as a file: it starts the host again, once the old program has ended. */
  programOf(version: string): string {
    const told = JSON.stringify(this.facts({ version }))
    return [
      '#!/bin/sh',
      'while kill -0 $PPID 2>/dev/null; do sleep 0.1; done',
      `cd '${ROOT}' && ${COMPUTER_VARIABLE}='${told}' KELVA_SKIP_LAUNCHER=1 exec '${process.execPath}' ${START.join(' ')}`,
    ].join('\n')
  }

  async start(...how: Parameters<DesktopComputer['launch']>): Promise<RunningHost> {
    this.launch(...how)
    return this.started()
  }

  /** The next run that begins, whatever has started it. */
  async started(): Promise<RunningHost> {
    await expect.poll(() => this.arrivals.length, { timeout: START_MS }).toBeGreaterThan(0)
    return this.arrivals.shift()!
  }

  private facts = (more: Partial<Computer>): Computer => ({
    folder: this.folder,
    socket: join(this.folder, 'test.sock'),
    ...more,
  })

  refused = () => this.hosts.flatMap((host) => host.refused.flat())

  async remove() {
    await Promise.all(this.hosts.map((host) => host.close()))
    for (const child of this.processes) child.kill()
    this.server.close()
    closeSync(this.output)
    rmSync(this.folder, { recursive: true, force: true, maxRetries: 5 })
  }
}

export const test = base.extend<{ computer: DesktopComputer }>({
  computer: async ({ platform }, use, testInfo) => {
    // Each start of the program costs seconds, and many of them on a busy machine.
    testInfo.slow()
    const computer = new DesktopComputer({
      KELVA_API_URL: platform.url,
      KELVA_SITE_URL: 'https://kelva.example',
      KELVA_DISABLE_HOOK: '1',
      KELVA_SKIP_LAUNCHER: '1',
    })
    await use(computer)
    if (testInfo.status !== testInfo.expectedStatus) await testInfo.attach('host', { path: computer.said })
    const said = readFileSync(computer.said, 'utf8')
    await computer.remove()
    expect(computer.refused()).toEqual([])
    expect(said).not.toContain('unexpected error')
  },
})

export async function signIn(page: Page, username = 'deniz') {
  await page.getByLabel('E-posta veya kullanıcı adı').fill(username)
  await page.getByLabel('Şifre', { exact: true }).fill(SAMPLE_PASSWORD)
  await page.getByRole('button', { name: 'Giriş yap', exact: true }).click()
  await page.waitForURL('**/home')
}

export { expect }
