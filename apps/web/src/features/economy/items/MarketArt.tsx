import type { MarketGame, MarketImage } from '@kelva/contract/market'
import { CommunityIcon } from '@kelva/ui'

interface MarketArtProps {
  image: MarketImage | null | undefined
  game?: Pick<MarketGame, 'id' | 'name' | 'logoUrl'> | null
  /** The width of the picture, for the choice among its sizes. */
  sizes: string
  logoSize?: number
}

/** The picture of an item in the market, or its game's logo. */
export function MarketArt({ image, game, sizes, logoSize = 56 }: MarketArtProps) {
  if (image) {
    return (
      <img src={image.url} srcSet={image.srcSet ?? undefined} sizes={sizes} alt="" loading="lazy" decoding="async" />
    )
  }
  return game ? <GameLogo game={game} size={logoSize} radius={Math.round(logoSize / 4)} /> : null
}

interface GameLogoProps {
  game: Pick<MarketGame, 'id' | 'name' | 'logoUrl'>
  size: number
  radius: number
}

export const GameLogo = ({ game: { id, name, logoUrl }, size, radius }: GameLogoProps) => (
  <CommunityIcon community={{ id, name: name.tr, icon: { src: logoUrl, art: null } }} size={size} radius={radius} />
)
