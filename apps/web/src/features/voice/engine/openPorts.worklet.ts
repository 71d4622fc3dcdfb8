/**
 * Lets the noise suppression receive the message to end: its library listens to a port that it never opens. Runs on the
 * audio thread before the library's own script.
 */

interface Processor {
  readonly port: MessagePort
}

const scope = globalThis as unknown as { AudioWorkletProcessor: new () => Processor }

scope.AudioWorkletProcessor = class extends scope.AudioWorkletProcessor {
  constructor() {
    super()
    this.port.start()
  }
}
