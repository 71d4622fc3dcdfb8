import type { MessageEmbed as Embed } from '@kelva/contract/records'
import { EMBLEMS, Icon, type IconName, LinkEmbed } from '@kelva/ui'
import type { ReactNode } from 'react'
import { linkHost } from '../../../shell/parts/linkGuard'
import { hasLargeImage, safePlayerUrl } from './media'

const EMBED_PROVIDER_ICONS: Readonly<Record<string, IconName>> = {
  youtube: 'video',
  vimeo: 'video',
  twitch: 'stream',
  spotify: 'music',
  soundcloud: 'music',
}
const FIRST_SEED = 9

/** The preview that the server has made of a link. */
export function MessageEmbed({ embed, index }: { embed: Embed; index: number }) {
  const { url, title, description, imageUrl, art } = embed
  const site = embed.siteName || (url && (linkHost(url) ?? url)) || ''
  const player = safePlayerUrl(embed.playerUrl)
  return (
    <LinkEmbed
      url={url}
      site={site}
      title={title || url}
      description={description}
      image={imageUrl ? { src: imageUrl } : art ? { art } : null}
      media={hasLargeImage(embed)}
      provider={embed.providerIcon && providerMark(embed.providerIcon)}
      player={player ? { src: player, title: title || site } : null}
      seed={FIRST_SEED + index}
    />
  )
}

/** The server names a picture, one of our emblems, or a well-known service. */
function providerMark(provider: string): ReactNode {
  if (/^https?:/.test(provider)) return <img src={provider} alt="" width={16} height={16} style={{ borderRadius: 4 }} />
  if (Object.hasOwn(EMBLEMS, provider)) return provider
  const icon = Object.hasOwn(EMBED_PROVIDER_ICONS, provider) ? EMBED_PROVIDER_ICONS[provider] : undefined
  return <Icon name={icon ?? 'link'} size={14} />
}
