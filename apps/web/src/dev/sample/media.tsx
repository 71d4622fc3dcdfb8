/*
 * Pictures and a link card that need no image file. The lightbox items and the card name a drawing
 * through `art`, and the picture to crop is an SVG kept as text and turned into a data URL.
 */
import { type LightboxItem, LinkEmbed } from '@kelva/ui'
import { people } from './people'

/**
 * The first item repeats the attachment in `SampleTalk`: the same art, seed 4, file name and
 * 2560×1440. Change them together, or the two will no longer show the same picture.
 */
export const LIGHTBOX_IMAGES: readonly LightboxItem[] = [
  {
    id: '1',
    kind: 'image',
    art: 'peaks',
    seed: 4,
    filename: 'elden-ring-manzara.png',
    width: 2560,
    height: 1440,
    author: people.pirel,
    time: 'Bugün 21:17',
    text: 'Dün akşam şunu yakaladım:',
  },
  {
    id: '2',
    kind: 'image',
    art: 'aurora',
    seed: 7,
    filename: 'kuzey-isiklari.png',
    width: 1920,
    height: 1080,
    author: people.ferin,
    time: 'Dün 23:02',
  },
  {
    id: '3',
    kind: 'image',
    art: 'arena',
    seed: 9,
    filename: 'turnuva-afis.png',
    width: 1600,
    height: 900,
    author: people.lavo,
    time: '12.04.2026 19:30',
  },
]

export const SAMPLE_LINK_EMBED = (
  <LinkEmbed
    url="https://pixelworld.example/turnuva"
    site="pixelworld.example"
    provider="pixel-world"
    title="Pixel World Bahar Turnuvası — Kayıtlar açıldı"
    description="5v5, 32 takım, 3 hafta. Takımını kur, 24 Nisan’a kadar kaydını yap."
    image={{ art: 'arena' }}
  />
)

/**
 * `xmlns` must stay, as browsers don't draw an SVG image without it. The colours and `url(#sky)`
 * contain `#`, which would start a fragment in a URL; `encodeURIComponent` below turns it into
 * %23.
 */
const LANDSCAPE = `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="800" viewBox="0 0 1200 800">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="#2B1F5C"/><stop offset="1" stop-color="#E07A3F"/></linearGradient>
<path fill="url(#sky)" d="M0 0h1200v800H0z"/>
<circle cx="820" cy="430" r="120" fill="#F6D28B"/>
<path fill="#1A1430" d="M0 620 260 470 470 600 700 430 960 610 1200 500V800H0z"/>
</svg>`

/** A picture to crop that needs no file. */
export const SAMPLE_CROP_IMAGE = `data:image/svg+xml,${encodeURIComponent(LANDSCAPE)}`
