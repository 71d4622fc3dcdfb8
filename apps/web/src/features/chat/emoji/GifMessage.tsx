import { useI18nNamespace } from '../../../core/texts/i18n'

/** A message that is nothing but the address of a GIF. */
export function GifMessage({ url }: { url: string }) {
  const { t } = useI18nNamespace('chat')
  return <img className="qv-msg-gif" src={url.trim()} alt={t('gif.alt')} loading="lazy" draggable={false} />
}
