import { readdirSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import type { Plugin } from 'vite'
import { allFirstFiles } from './firstPages.ts'

const TEXT = /\.(html|js|css|svg|json|webmanifest|txt)$/

/** The best quality takes ten times as long and saves another tenth: only for files that every visitor needs. */
const QUALITY = 5
const BEST_QUALITY = 11

const brotli = promisify(brotliCompress)
const zip = promisify(gzip)

/** Writes a smaller copy of every text file beside it, for servers that send `file.br` or `file.gz` in its place. */
export const compressedCopies = (): Plugin => ({
  name: 'kelva-compressed-copies',
  apply: 'build',
  async writeBundle({ dir = '' }, bundle) {
    const awaited = new Set(['index.html'])
    for (const { fileName, viteMetadata } of allFirstFiles(bundle)) {
      for (const file of [fileName, ...viteMetadata!.importedCss]) awaited.add(file)
    }
    // Reads the folder, which also has the files that are copied without being bundled.
    const files = readdirSync(dir, { recursive: true, encoding: 'utf8' }).filter((file) => TEXT.test(file))
    await Promise.all(files.map((file) => compress(join(dir, file), awaited.has(file) ? BEST_QUALITY : QUALITY)))
  },
})

async function compress(file: string, quality: number): Promise<void> {
  const text = await readFile(file)
  const params = {
    [constants.BROTLI_PARAM_MODE]: constants.BROTLI_MODE_TEXT,
    [constants.BROTLI_PARAM_QUALITY]: quality,
    [constants.BROTLI_PARAM_SIZE_HINT]: text.length,
  }
  const copies = { br: await brotli(text, { params }), gz: await zip(text, { level: constants.Z_BEST_COMPRESSION }) }
  // Also where they save nothing: on a server, the copy of an earlier release would be sent in place of the new file.
  for (const [ending, copy] of Object.entries(copies)) await writeFile(`${file}.${ending}`, copy)
}
