/*
 * Draws a card for a link: its site, title and description, with an image as a thumbnail beside
 * the text or large below it. If there is a player, the card starts with a play button, over the
 * image if one is given, and a note that names the player's host. The iframe enters the page after
 * the click on that button, and the player's page is not loaded before. Apart from the props, one
 * flag decides what is shown.
 */
import { type ReactNode, useState } from 'react'
import { Emblem } from '../../art/Emblem'
import { Scene } from '../../art/Scene'
import { useUiText } from '../../locale'
import type { ImageRef } from '../../views'
import { Icon } from '../Icon/Icon'
import { ForeignLink } from '../Link/Link'
import './LinkEmbed.css'

export interface LinkEmbedProps {
  url?: string | null
  site?: string | null
  title?: string | null
  description?: string | null
  image?: Partial<ImageRef> | null
  /** Shows the image large. */
  media?: boolean
  /** An emblem's identifier, or a ready icon. */
  provider?: ReactNode
  /** An outside player, which is loaded only when the viewer asks for it. */
  player?: { src: string; title?: string } | null
  /**
   * Handed to the scene that stands in for an image without a source.
   */
  seed?: number
}

/** The preview of a link. */
export function LinkEmbed({
  url,
  site,
  title,
  description,
  image,
  media = false,
  provider,
  player,
  seed = 9,
}: LinkEmbedProps) {
  const text = useUiText()
  // Set by the play button and not set back, so a started player stays while the card is mounted.
  const [opened, setOpened] = useState(false)
  // A player needs the large area even when `media` is off. The thumbnail is then left out, so the
  // image does not appear twice.
  const showsMedia = media || !!player
  // The type checker also learns from this that `player` is set where the iframe reads it.
  const playing = opened && player
  return (
    <div className="qv-embed">
      <div className="qv-embed-main">
        <div className="qv-embed-text">
          {(provider || site) && (
            <span className="qv-embed-site">
              {typeof provider === 'string' ? <Emblem id={provider} size={16} radius={4} /> : provider}
              {site}
            </span>
          )}
          {title &&
            (url ? (
              <ForeignLink className="qv-embed-title" href={url}>
                {title}
              </ForeignLink>
            ) : (
              <span className="qv-embed-title">{title}</span>
            ))}
          {description && <p className="qv-embed-desc">{description}</p>}
        </div>
        {image && !showsMedia && (
          <div className="qv-embed-thumb">
            <EmbedImage image={image} seed={seed} />
          </div>
        )}
      </div>
      {showsMedia && (image || player) && (
        <div className="qv-embed-media">
          {playing ? (
            <iframe
              src={player.src}
              title={player.title ?? title ?? ''}
              allow="autoplay; encrypted-media; picture-in-picture; fullscreen"
              allowFullScreen
              // Video sites refuse to play for pages that do not name their host; nothing else is sent.
              referrerPolicy="strict-origin"
              sandbox="allow-scripts allow-same-origin allow-presentation allow-popups"
            />
          ) : (
            <>
              {image && <EmbedImage image={image} seed={seed} />}
              {player && (
                <button
                  type="button"
                  className="qv-embed-play"
                  aria-label={text('chat.embed.play', { title: player.title ?? title ?? '' })}
                  onClick={() => setOpened(true)}
                >
                  <Icon name="play" size={28} />
                </button>
              )}
            </>
          )}
        </div>
      )}
      {player && !opened && (
        <p className="qv-embed-note">
          <Icon name="info" size={14} />
          {text('chat.embed.privacy', { site: hostOf(player.src) })}
        </p>
      )}
    </div>
  )
}

/** The page's author chooses the site's name; only the address shows which server gets the viewer's request. */
const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).host : address)

/**
 * Without a source a scene is drawn, `arena` unless the image names another. The empty `alt` tells
 * screen readers to pass over the picture.
 */
function EmbedImage({ image, seed }: { image: Partial<ImageRef>; seed: number }) {
  return image.src ? (
    <img src={image.src} alt="" loading="lazy" decoding="async" draggable={false} />
  ) : (
    <Scene kind={image.art ?? 'arena'} seed={seed} />
  )
}
