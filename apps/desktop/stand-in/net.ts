/** `net`: the runtime's access to the network, and to files. */
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import http from 'node:http'
import https from 'node:https'
import { Readable } from 'node:stream'
import { fileURLToPath } from 'node:url'
import { circumstances } from './computer'
import { strict } from './strict'

export const net = strict('net', {
  isOnline: () => circumstances.online,
  async fetch(address: string, options?: RequestInit): Promise<Response> {
    // Files come before the check of the connection, so they can be read offline as well.
    if (address.startsWith('file:')) {
      const path = fileURLToPath(address)
      // Makes a missing file reject the call itself. The stream alone would fail only later, when
      // somebody reads the body.
      await stat(path)
      return new Response(Readable.toWeb(createReadStream(path)) as ReadableStream)
    }
    if (!circumstances.online) throw new Error('net::ERR_INTERNET_DISCONNECTED')
    return fetch(address, options)
  },
  request(options: http.RequestOptions) {
    const request = (options.protocol === 'https:' ? https : http).request(options)
    // The error arrives as an 'error' event after this method has returned, so the caller still
    // has time to add its listener.
    if (!circumstances.online) request.destroy(new Error('net::ERR_INTERNET_DISCONNECTED'))
    return request
  },
})
