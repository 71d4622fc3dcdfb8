import { API_BASE_URL } from '../../../core/host/config'
import { useI18nNamespace } from '../../../core/texts/i18n'

const GIF_FOLDER = `${API_BASE_URL}/api/v1/gifs/media/`

/** Whether a message is nothing but the address of a GIF, which is then shown as the picture. */
export function isGifUrl(text: string): boolean {
  const address = text.trim()
  return address.startsWith(GIF_FOLDER) && /^[\w-]+\.[\w-]+\.gif$/.test(address.slice(GIF_FOLDER.length))
}

export function GifMessage({ url }: { url: string }) {
  const { t } = useI18nNamespace('chat')
  return <img className="qv-msg-gif" src={url.trim()} alt={t('gif.alt')} loading="lazy" draggable={false} />
}
