import { existsSync, readdirSync } from 'node:fs'
import type { Plugin } from 'vite'

/** A folder that every build contains, and nothing else does. */
const MARK = '_cinema'

/** A build empties its folder first, so it takes only a new one, an empty one or that of an earlier build. */
export const ownFolder = (folder: string): Plugin => ({
  name: 'kelva-own-folder',
  apply: 'build',
  buildStart() {
    const held = existsSync(folder) ? readdirSync(folder) : []
    if (held.length > 0 && !held.includes(MARK)) {
      throw new Error(
        `${folder} holds something else, which a build would delete: KELVA_OUT_DIR wants a folder of its own.`,
      )
    }
  },
})
