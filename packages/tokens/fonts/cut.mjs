// Extracts the letters of Turkish and English from the fonts, into the files that every first visit waits for; a letter
// of another language still loads the complete ones. After a new version of a font: `npm install --no-save
// subset-font`, then `node packages/tokens/fonts/cut.mjs`. The same letters are ranges in fonts.css.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import subsetFont from 'subset-font'

const ASCII = String.fromCharCode(...Array.from({ length: 95 }, (_, index) => 32 + index))
const LETTERS = {
  latin: `${ASCII}\u00a0·«»©×ÂÇÎÖÛÜâçîöûüı–—‘’“”•…€`,
  'latin-ext': 'ĞğİŞş₺',
}

for (const font of ['geist', 'manrope']) {
  for (const [part, letters] of Object.entries(LETTERS)) {
    const whole = fileURLToPath(
      import.meta.resolve(`@fontsource-variable/${font}/files/${font}-${part}-wght-normal.woff2`),
    )
    const cut = await subsetFont(readFileSync(whole), letters, { targetFormat: 'woff2' })
    writeFileSync(join(import.meta.dirname, `${font}-${part}-cut.woff2`), cut)
  }
}
