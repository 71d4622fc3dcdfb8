export { type FaultLoopOptions, type FaultRun, faultLoop, type StepFault } from './faultLoop'
export { createSandbox, type Sandbox, type SandboxOptions } from './server'
export { ActiveFault, TestClient } from './testClient'
export { SAMPLE_CODE, SAMPLE_PASSWORD } from './world'
