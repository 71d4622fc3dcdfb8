import { API_BASE_URL } from '../host/config'

const GIF_FOLDER = `${API_BASE_URL}/api/v1/gifs/media/`

/** Whether a text is nothing but the address of a GIF, which is then shown as the picture. */
export function isGifUrl(text: string): boolean {
  const address = text.trim()
  return address.startsWith(GIF_FOLDER) && /^[\w-]+\.[\w-]+\.gif$/.test(address.slice(GIF_FOLDER.length))
}
