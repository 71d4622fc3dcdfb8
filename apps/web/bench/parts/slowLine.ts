/**
 * A proxy that is as slow as a phone's connection in a bus. The browser's own throttling does not affect the requests
 * of the service worker and sockets.
 */
import { connect, createServer, type Socket } from 'node:net'

/** Bytes per millisecond, for all connections together. */
const DOWN = 200
const UP = 94
const ONE_WAY_MS = 75
const TURN_MS = 4
/** How much delay the proxy makes up for after its process had to wait. */
const LONGEST_TURN_MS = 60
const PACKET = 1400

/** One direction of the line. All connections get an equal share. */
function direction(bytesPerMs: number, isSlow: () => boolean) {
  const waiting = new Map<Socket, Buffer[]>()
  let last = performance.now()
  let room = 0

  const turn = setInterval(() => {
    const now = performance.now()
    room = Math.min(room + (now - last) * bytesPerMs, (waiting.size ? LONGEST_TURN_MS : TURN_MS) * bytesPerMs)
    last = now
    for (const [receiver, [part = Buffer.alloc(0), ...later]] of waiting) {
      if (room <= 0) break
      const rest = part.subarray(PACKET)
      const left = rest.length ? [rest, ...later] : later
      waiting.delete(receiver)
      // Added at the end, so that the other connections come first.
      if (left.length) waiting.set(receiver, left)
      room -= Math.min(part.length, PACKET)
      setTimeout(() => receiver.writable && receiver.write(part.subarray(0, PACKET)), ONE_WAY_MS)
    }
  }, TURN_MS)

  return {
    pass(receiver: Socket, data: Buffer) {
      if (isSlow()) waiting.set(receiver, [...(waiting.get(receiver) ?? []), data])
      else if (receiver.writable) receiver.write(data)
    },
    /** Ends the connection once all its data has arrived. */
    end(receiver: Socket) {
      const check = () =>
        waiting.has(receiver) ? setTimeout(check, TURN_MS) : setTimeout(() => receiver.end(), 2 * ONE_WAY_MS)
      check()
    },
    close() {
      clearInterval(turn)
      waiting.clear()
    },
  }
}

export interface SlowLine {
  url: string
  /** At first the proxy is as fast as the machine. */
  setSlow: (isSlow: boolean) => void
  close: () => void
}

/** Starts a slow proxy to the server with this address. */
export async function slowLineTo(address: string): Promise<SlowLine> {
  let isSlow = false
  const down = direction(DOWN, () => isSlow)
  const up = direction(UP, () => isSlow)
  const proxy = createServer((client) => {
    const server = connect(Number(new URL(address).port), '127.0.0.1')
    for (const [from, to, way] of [
      [client, server, up],
      [server, client, down],
    ] as const) {
      from.setNoDelay(true)
      from.on('data', (data: Buffer) => way.pass(to, data))
      from.on('error', () => to.destroy())
      from.on('close', () => way.end(to))
    }
  })
  await new Promise<void>((resolve) => proxy.listen(0, '127.0.0.1', resolve))
  const { port } = proxy.address() as { port: number }
  return {
    url: `http://127.0.0.1:${port}`,
    setSlow(next) {
      isSlow = next
    },
    close() {
      isSlow = false
      down.close()
      up.close()
      proxy.close()
    },
  }
}
