import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** A folder that only builds contain, also incomplete ones, and the sources that it is copied from. */
const MARK = '_cinema'
export const COPIED = join(import.meta.dirname, '../public')

/** A build empties its folder first, so it takes only a new one, an empty one or that of an earlier build. */
export const ownFolder = (folder: string): Plugin => ({
  name: 'kelva-own-folder',
  apply: 'build',
  buildStart() {
    const held = existsSync(folder) ? readdirSync(folder) : []
    if (held.length > 0 && (!held.includes(MARK) || folder === COPIED)) {
      throw new Error(
        `${folder} holds something else, which a build would delete: KELVA_OUT_DIR wants a folder of its own.`,
      )
    }
  },
})
