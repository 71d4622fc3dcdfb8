const ADDRESS = /^(https?|file):\S+$/

/**
 * The files of a paste. Spreadsheets put a picture of the cells beside their text, which is what is meant; beside a copied
 * picture browsers put its address, and systems its name.
 */
export function pastedFiles(clipboard: DataTransfer): File[] {
  const files = [...clipboard.files]
  const [file] = files
  if (files.length !== 1 || !file?.type.startsWith('image/')) return files
  const text = clipboard.getData('text/plain').trim()
  return text === '' || text.endsWith(file.name) || ADDRESS.test(text) ? files : []
}
