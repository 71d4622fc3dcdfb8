/** Gives every test file that imports it its own platform, whose sample world is new before each test. */
import { afterAll, beforeAll, beforeEach } from 'vitest'
import { createSandbox, type Sandbox } from './server'
import type { SandboxSummary } from './summary'
import { TestClient } from './testClient'
import { Visitor } from './visitor'
import { SAMPLE_CODE } from './world'

export let sandbox: Sandbox
export let controls: TestClient
export let names: SandboxSummary

beforeAll(async () => {
  sandbox = await createSandbox({ testControls: true })
  controls = new TestClient(sandbox.url)
})
beforeEach(async () => {
  Visitor.leaveAll()
  await controls.reset()
  names = await controls.world()
})
afterAll(() => sandbox.close())

export const signIn = (login: string) => Visitor.signIn(sandbox.url, login)
export const signInAll = (...logins: string[]) => Promise.all(logins.map(signIn))
/** People of the staff who have just given a code. */
export async function signInStaff<const Logins extends readonly string[]>(...logins: Logins) {
  const visitors = await signInAll(...logins)
  await Promise.all(visitors.map((visitor) => visitor.call('POST', '/staff/sudo', { code: SAMPLE_CODE })))
  return visitors as unknown as { -readonly [Place in keyof Logins]: Visitor }
}
/** The sample community that most of the sample people belong to. */
export const north = () => names.communities['Kuzey Işığı']!
