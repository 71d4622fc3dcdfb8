/** A release feed on this computer. Its program starts the same host again, as the newer version. */
import { createHash } from 'node:crypto'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

const DROP_MS = 100

export interface ReleaseFeed {
  url: string
  /** Offers a version, whose file comes only when `arrives` resolves. `announced` is what the file should have been. */
  offer(version: string, program: string, options?: { arrives?: Promise<unknown>; announced?: string }): void
  close(): void
}

export async function createReleaseFeed(): Promise<ReleaseFeed> {
  let release = { version: '1.0.0', program: '', announced: '', arrives: Promise.resolve() as Promise<unknown> }
  const server = createServer(async (request, response) => {
    const { version, program, announced, arrives } = release
    const file = `KELVA-${version}.AppImage`
    if (request.url?.includes('.AppImage')) {
      response.writeHead(200, { 'content-length': Buffer.byteLength(program) })
      let arrived = false
      arrives.then(() => {
        arrived = true
      })
      // The launcher shows the progress of the download, so a few bytes arrive meanwhile.
      let sent = 0
      while (!arrived && sent < program.length) {
        response.write(program[sent++])
        await new Promise((resolve) => setTimeout(resolve, DROP_MS))
      }
      response.end(program.slice(sent))
      return
    }
    const sha512 = createHash('sha512').update(announced).digest('base64')
    const files = [{ url: file, sha512, size: Buffer.byteLength(program) }]
    // JSON is YAML too.
    response.end(JSON.stringify({ version, files, path: file, sha512, releaseDate: '2027-01-01T00:00:00.000Z' }))
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    offer(version, program, { arrives = Promise.resolve(), announced = program } = {}) {
      release = { version, program, announced, arrives }
    },
    close() {
      server.closeAllConnections()
      server.close()
    },
  }
}
