export type { Fault, LoggedFrame, LoggedRequest, RequestMatch } from './controls'
export type { Mail } from './platform'
export { createSandbox, type Sandbox, type SandboxOptions } from './server'
export { SAMPLE_CODE, SAMPLE_PASSWORD } from './world'
