/** The shop of the sample world: games that nobody else makes, their packs of codes, and things to wear. */

import { randomInt } from 'node:crypto'
import { DAY_MS } from '@kelva/contract/durations'
import type { LocalizedText } from '@kelva/contract/localizedText'
import type { CosmeticType } from '@kelva/contract/market'
import type { World } from '../state'
import type { CodeBatch, ShopItem, ShopSlide } from './state'

/** Without letters and digits that look alike. */
const CODE_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

/** An invented code that opens nothing: four groups of four characters. */
export const newCode = () =>
  Array.from({ length: 4 }, () =>
    Array.from({ length: 4 }, () => CODE_LETTERS[randomInt(CODE_LETTERS.length)]).join(''),
  ).join('-')

/**
 * The Turkish text comes first. Both halves are plain strings, so the compiler does not notice a
 * pair written the wrong way round.
 */
type Words = readonly [tr: string, en: string]
const words = ([tr, en]: Words): LocalizedText => ({ tr, en })

/**
 * The short form in which a game is written down. openShop turns each plan into one game and one
 * shop item for every entry in packs.
 */
interface GamePlan {
  /**
   * Also the stem of the SKUs: kiyi-ligi with an amount of 1200 becomes kiyi_ligi_1200.
   * FROM_PROVIDER and the lookup for the first slide compare with it too, so a renamed slug has to
   * change there as well.
   */
  slug: string
  /**
   * Copied to the game and to each of its packs. It should be a key of THEMES in shopArt.ts, since
   * drawArt falls back to the islands for a name it does not know.
   */
  art: string
  name: Words
  tagline: Words
  platform: Words
  description: Words
  /**
   * A single word and not a pair: it goes into amountLabel as it is, whatever the language.
   */
  unit: string
  /** Amount, lira, ZEL, and what differs from an ordinary pack. */
  packs: [number, number, number | null, Partial<ShopItem>?][]
}

/**
 * Every game gets these same steps. The line breaks are part of the text and separate the steps.
 */
const HOW_TO: Words = [
  '1. Oyunu aç ve profilinden “Kod kullan” bölümüne gir.\n2. Sipariş sayfandaki kodu yapıştır.\n3. Paket birkaç dakika içinde hesabına eklenir.',
  '1. Open the game and choose “Redeem a code” in your profile.\n2. Paste the code from your order page.\n3. The pack arrives in your account within minutes.',
]

/**
 * Prices in lira are whole kuruş, so 3_499 is 34.99 lira. The order matters twice: games get their
 * position from it, and the place of a pack in its list picks its holder, so packs run from the
 * smallest amount up. The empty codes of the last pack of kiyi-ligi replace the generated ones,
 * which leaves it sold out from the start; the staff tests rely on that.
 */
const GAMES: GamePlan[] = [
  {
    slug: 'gokyuzu-adalari',
    art: 'islands',
    name: ['Gökyüzü Adaları', 'Sky Islands'],
    tagline: ['Bulutların üstünde bir yuva kur.', 'Build a home above the clouds.'],
    platform: ['Türkiye hesabı · mobil ve PC', 'Turkish account · mobile and PC'],
    description: [
      'Adadan adaya süzül, rüzgârı topla, dostlarınla köprüler kur.',
      'Glide from island to island, gather the wind and build bridges with your friends.',
    ],
    unit: 'Kristal',
    packs: [
      [80, 3_499, 350, { isFeatured: true }],
      [450, 17_999, null, { oldPriceTryKurus: 21_999, isFeatured: true }],
      [1200, 44_999, null],
      [3000, 109_999, null],
    ],
  },
  {
    slug: 'demir-kanat',
    art: 'wings',
    name: ['Demir Kanat', 'Iron Wing'],
    tagline: ['Gün batımında son uçuş.', 'The last flight at sunset.'],
    platform: ['PC · bütün bölgeler', 'PC · all regions'],
    description: [
      'Beşe beş hava savaşları; pilotunu, uçağını ve kanat adamını seç.',
      'Five against five in the air: choose your pilot, your plane and your wingman.',
    ],
    unit: 'Madalya',
    packs: [
      [500, 8_999, 900, { badges: ['NEW'], isFeatured: true }],
      [1100, 18_499, null, { badges: ['NEW'] }],
      [2400, 37_999, null],
    ],
  },
  {
    slug: 'son-fener',
    art: 'lantern',
    name: ['Son Fener', 'The Last Lantern'],
    tagline: ['Sis çökünce ışığı sen taşı.', 'Carry the light when the fog falls.'],
    platform: ['Konsol ve PC · Avrupa', 'Console and PC · Europe'],
    description: ['Dört kişilik bir kıyı macerası.', 'A coastal adventure for four.'],
    unit: 'Işık',
    packs: [
      [250, 5_999, 600],
      [700, 14_999, null, { isFeatured: true, oldPriceTryKurus: 17_499 }],
    ],
  },
  {
    slug: 'kiyi-ligi',
    art: 'league',
    name: ['Kıyı Ligi', 'Coast League'],
    tagline: ['Kumda futbol, üçe üç.', 'Football on the sand, three against three.'],
    platform: ['Mobil · Türkiye hesabı', 'Mobile · Turkish account'],
    description: ['Üç dakikalık maçlar, bitmeyen bir yaz.', 'Three-minute matches and an endless summer.'],
    unit: 'Altın',
    packs: [
      [100, 1_999, 200, { isFeatured: true }],
      [550, 9_499, null],
      [1200, 18_999, null, { codes: [] }],
    ],
  },
  {
    slug: 'yildiz-kervani',
    art: 'caravan',
    name: ['Yıldız Kervanı', 'Star Caravan'],
    tagline: ['Ticaret yap, keşfet, geri dön.', 'Trade, explore, come home.'],
    platform: ['PC · bütün bölgeler', 'PC · all regions'],
    description: [
      'Yavaş bir uzay oyunu: kervanını büyüt, rotanı kendin çiz.',
      'A slow game about space: grow your caravan and draw your own route.',
    ],
    unit: 'Nova',
    packs: [
      [300, 7_499, null, { isFeatured: true }],
      [1000, 22_499, null],
    ],
  },
  {
    slug: 'kozun-izi',
    art: 'ember',
    name: ['Közün İzi', 'Trail of Embers'],
    tagline: ['Ateş sönmeden yolu bul.', 'Find the way before the fire dies.'],
    platform: ['Konsol · Avrupa', 'Console · Europe'],
    description: ['Tek başına ya da iki kişi oynanan bir yol hikâyesi.', 'A story of the road, for one or two.'],
    unit: 'Köz',
    packs: [[400, 11_999, null, { minAge: 18 }]],
  },
]

/**
 * The price is in ZEL, and cosmetics get no price in lira unless the last part brings one. That
 * last part is spread over the finished fields, so it can replace any of them.
 */
type CosmeticPlan = [
  sku: string,
  type: CosmeticType,
  look: string,
  name: Words,
  about: Words,
  price: number,
  more?: Partial<ShopItem>,
]

/** The art of a cosmetic names its variant; that of a badge names an icon. */
const COSMETICS: CosmeticPlan[] = [
  [
    'name_violet',
    'NAME_COLOR',
    'violet',
    ['Gece moru', 'Night violet'],
    ['Adın akşam göğü gibi parlar.', 'Your name glows like the evening sky.'],
    180,
    { isFeatured: true },
  ],
  [
    'name_mint',
    'NAME_COLOR',
    'mint',
    ['Nane yeşili', 'Mint'],
    ['Serin, sakin ve okunaklı.', 'Cool, calm and easy to read.'],
    180,
  ],
  [
    'name_rose',
    'NAME_COLOR',
    'rose',
    ['Gül kurusu', 'Dusty rose'],
    ['Sohbetin en sıcak rengi.', 'The warmest colour in any chat.'],
    180,
  ],
  [
    'name_amber',
    'NAME_COLOR',
    'amber',
    ['Kehribar', 'Amber'],
    ['Kalabalıkta bile bulunursun.', 'Easy to find in a crowd.'],
    220,
    { oldPriceZel: 280, isFeatured: true },
  ],
  [
    'frame_aurora',
    'FRAME',
    'aurora',
    ['Kuzey ışığı', 'Northern lights'],
    ['Avatarının çevresinde ağır ağır dönen bir ışık.', 'A light that slowly turns around your avatar.'],
    420,
    { badges: ['NEW'], isFeatured: true },
  ],
  [
    'frame_ember',
    'FRAME',
    'ember',
    ['Köz', 'Ember'],
    ['Sönmeyen bir ateşin kenarı.', 'The edge of a fire that never dies.'],
    380,
    { isFeatured: true },
  ],
  ['frame_lagoon', 'FRAME', 'lagoon', ['Lagün', 'Lagoon'], ['Sığ suyun mavisi.', 'The blue of shallow water.'], 380],
  [
    'frame_dusk',
    'FRAME',
    'dusk',
    ['Alacakaranlık', 'Dusk'],
    ['Günün son çeyrek saati.', 'The last quarter of an hour of the day.'],
    380,
    { stock: 7 },
  ],
  [
    'effect_sparkle',
    'PROFILE_EFFECT',
    'sparkle',
    ['Işıltı', 'Sparkle'],
    ['Profilin açılınca birkaç kıvılcım.', 'A few sparks when your profile opens.'],
    650,
    { isFeatured: true },
  ],
  [
    'effect_aurora',
    'PROFILE_EFFECT',
    'aurora',
    ['Işık perdesi', 'Curtain of light'],
    ['Profilinin arkasında yavaş bir gökyüzü.', 'A slow sky behind your profile.'],
    2400,
  ],
  [
    'film_gecesi',
    'BADGE',
    'video',
    ['Film gecesi', 'Movie night'],
    ['Patlamış mısırı getirenlere.', 'For those who bring the popcorn.'],
    90,
    { isFeatured: true },
  ],
  [
    'gece_kusu',
    'BADGE',
    'moon',
    ['Gece kuşu', 'Night owl'],
    ['Saat üçte hâlâ çevrimiçi.', 'Still online at three.'],
    90,
  ],
  [
    'erken_kalkan',
    'BADGE',
    'sun',
    ['Erken kalkan', 'Early bird'],
    ['İlk günaydın senden.', 'The first good morning is yours.'],
    90,
  ],
  [
    'kupa_avcisi',
    'BADGE',
    'trophy',
    ['Kupa avcısı', 'Trophy hunter'],
    ['Turnuvalarda görünenlere.', 'For those seen at tournaments.'],
    140,
    { stock: 0 },
  ],
  [
    'plak_koleksiyoncusu',
    'BADGE',
    'music',
    ['Plak koleksiyoncusu', 'Record collector'],
    ['Her gruba bir şarkı.', 'A song for every group.'],
    140,
  ],
  [
    'yilbasi',
    'BADGE',
    'gift',
    ['Yılbaşı 2027', 'New Year 2027'],
    ['Yalnızca bu kış.', 'This winter only.'],
    60,
    { badges: ['NEW'] },
  ],
]

/** The containers in which packs are drawn, from the smallest. */
const HOLDERS: Words[] = [
  ['kesesi', 'pouch'],
  ['sandığı', 'chest'],
  ['hazinesi', 'treasure'],
  ['definesi', 'hoard'],
]

/**
 * newCode does not compare a code with earlier ones. With 32 letters and 16 places a repeat among
 * forty is too unlikely to matter.
 */
const CODES_A_PACK = 40
/** What a code costs the platform, as a share of its price. */
const COST_SHARE = 0.86
/** The codes of this game come from the provider as they are sold. */
const FROM_PROVIDER = 'yildiz-kervani'
/**
 * Counted from the start of the world and not from a calendar date, so the seasonal badge is on
 * sale in a new world whenever that is opened.
 */
const SEASON_DAYS = 24

/**
 * Fills the items, games, provider products and slides of the world in place and returns nothing.
 * Cosmetics and games have to come before the slides, which need their ids. The start is a time in
 * milliseconds from which all the other dates here are reckoned.
 */
export function openShop(world: World, start: number) {
  const { economy } = world
  // Four fields are required and the rest have defaults. The given fields are spread last, so
  // whatever a caller names wins over the default, even an explicit null.
  const add = (fields: Pick<ShopItem, 'sku' | 'kind' | 'name' | 'description'> & Partial<ShopItem>) => {
    // The position is read before the item is stored, so the first item of an empty shop gets 0,
    // the second 10, and so on. The sixteen cosmetics take 0 to 150 and the first pack gets 160.
    // The gaps leave room to put something in between.
    const item: ShopItem = {
      id: world.newId(start),
      cosmeticType: null,
      variant: null,
      icon: null,
      priceZel: null,
      oldPriceZel: null,
      priceTryKurus: null,
      oldPriceTryKurus: null,
      badges: [],
      isFeatured: false,
      enabled: true,
      position: 10 * economy.items.size,
      paused: null,
      stock: null,
      codes: [],
      batches: [],
      providerSku: null,
      costTryKurus: null,
      lowStockThreshold: 5,
      availableFrom: null,
      availableUntil: null,
      minAge: 0,
      gameId: null,
      amountLabel: null,
      art: null,
      picture: null,
      ...fields,
    }
    // This looks at the merged item and not at the fields, so a pack whose codes were replaced by
    // an empty list gets no batch. The batch holds the same codes as the item, in a set of its
    // own.
    if (item.codes.length) item.batches = [firstBatch(world, item.codes, start)]
    economy.items.set(item.id, item)
    return item
  }

  // Cosmetics are added before any pack, which gives them the lower positions.
  for (const [sku, cosmeticType, look, name, about, priceZel, more] of COSMETICS) {
    // Only one of the two is set here. The other keeps the null that add gives it.
    const asset = cosmeticType === 'BADGE' ? { icon: look } : { variant: look }
    add({
      sku,
      kind: 'COSMETIC',
      cosmeticType,
      ...asset,
      name: words(name),
      description: words(about),
      priceZel,
      ...more,
    })
  }
  // The plans are constants and know no start, so dates that depend on it are set afterwards.
  // itemBySku returns the stored object itself, which is why assigning to it is enough, and it
  // throws if the SKU was renamed.
  itemBySku(world, 'yilbasi').availableUntil = start + SEASON_DAYS * DAY_MS
  // Nine days ahead, so the sample also has an item whose sale has not begun.
  itemBySku(world, 'plak_koleksiyoncusu').availableFrom = start + 9 * DAY_MS

  // One pass makes the game and then its packs, because each pack carries the id of its game.
  for (const { slug, art, name, tagline, platform, description, unit, packs } of GAMES) {
    const game = {
      id: world.newId(start),
      slug,
      art,
      name: words(name),
      tagline: words(tagline),
      platformNote: words(platform),
      description: words(description),
      howTo: words(HOW_TO),
      pictures: { logo: null, poster: null, banner: null },
      isFeatured: false,
      enabled: true,
      position: 10 * economy.games.size,
    }
    // Stored only after its position was worked out from the size of the map: the first game gets
    // 0 and the sixth 50.
    economy.games.set(game.id, game)
    for (const [index, [amount, priceTryKurus, priceZel, more]] of packs.entries()) {
      // Picked by place and not by amount: the 80 and the 300 that open their lists are both
      // pouches. There are four holders, so a fifth pack in a game would find none and fail where
      // its name is put together.
      const holder = HOLDERS[index]!
      // Turkish grouping puts a point between thousands, so 1200 becomes “1.200 Kristal”.
      const amountLabel = `${amount.toLocaleString('tr-TR')} ${unit}`
      // Underscores take the place of hyphens: gokyuzu-adalari and 80 give gokyuzu_adalari_80. Two
      // packs of one game must differ in amount, or they would share a SKU and itemBySku would
      // find the first one only.
      const sku = `${slug.replaceAll('-', '_')}_${amount}`
      // Rounded to whole kuruş: 3499 × 0.86 is 3009.14 and becomes 3009.
      const costTryKurus = Math.round(priceTryKurus * COST_SHARE)
      const isOwn = slug !== FROM_PROVIDER
      // Packs of this one game are offered by the provider as products, and the cost is kept there
      // and not on the item. The 300 Nova pack costs 6449 kuruş against a price of 7499. The
      // product and the item are tied together by the upper-case SKU, so both places must build it
      // in the same way.
      if (!isOwn)
        economy.products.push({ sku: sku.toUpperCase(), name: `${name[1]} ${amount}`, costTryKurus, stock: 250 })
      // An own pack gets its cost and forty codes, a provider pack gets a provider SKU and no
      // codes. The differences of the plan come last, after the codes, or an empty list there
      // would be overwritten.
      add({
        sku,
        kind: 'EPIN',
        icon: 'gamepad',
        name: words([`${name[0]} ${holder[0]}`, `${name[1]} ${holder[1]}`]),
        description: words(['Kod sipariş sayfana gelir.', 'The code arrives on your order page.']),
        gameId: game.id,
        amountLabel,
        art,
        priceTryKurus,
        priceZel,
        ...(isOwn
          ? { costTryKurus, codes: Array.from({ length: CODES_A_PACK }, newCode) }
          : { providerSku: sku.toUpperCase() }),
        ...more,
      })
    }
  }

  const aurora = itemBySku(world, 'frame_aurora')
  // Unlike itemBySku this does not throw when nothing is found. A missing game shows up below,
  // where its id is read.
  const islands = [...economy.games.values()].find(({ slug }) => slug === 'gokyuzu-adalari')
  // Slides take their position in the same way as items, in steps of ten. The type leaves out
  // position, dates and picture, so the order of the calls below is the order of the slides.
  const show = (fields: Pick<ShopSlide, 'art' | 'title' | 'subtitle' | 'cta' | 'targetType' | 'targetId'>) => {
    const id = world.newId(start)
    const position = 10 * economy.slides.size
    economy.slides.set(id, { id, picture: null, startsAt: null, endsAt: null, position, enabled: true, ...fields })
  }
  // The subtitle is written by hand and repeats the plan: the pack of 450 has an old price of
  // 21_999 above its price of 17_999. If that offer changes, this text has to follow.
  show({
    art: 'islands',
    title: words(['Gökyüzü Adaları', 'Sky Islands']),
    subtitle: words(['450 Kristal bu hafta indirimde.', '450 Crystals are on sale this week.']),
    cta: words(['Paketlere bak', 'See the packs']),
    targetType: 'GAME',
    targetId: islands!.id,
  })
  // The wardrobe is a theme that belongs to no game. This slide leads to a single item, so its
  // target is the id of the frame.
  show({
    art: 'wardrobe',
    title: words(['Kuzey ışığı geldi', 'Northern lights are here']),
    subtitle: words(['Avatarın için yeni bir çerçeve.', 'A new frame for your avatar.']),
    cta: words(['Çerçeveyi gör', 'See the frame']),
    targetType: 'ITEM',
    targetId: aurora.id,
  })
  // Quests have no single record to open, hence the null as target.
  show({
    art: 'quests',
    title: words(['Haftanın görevleri', 'Quests of the week']),
    subtitle: words(['Zaten yaptıklarınla ZEL kazan.', 'Earn ZEL with what you do anyway.']),
    cta: words(['Görevlere git', 'Go to the quests']),
    targetType: 'QUEST',
    targetId: null,
  })
}

/**
 * Describes codes that are already on the item as if they had been brought in twelve days before
 * the start. The count comes from the list while the codes go into a set, so the two agree only as
 * long as the list has no repeats. No member of the staff stands behind it, so the actor is null.
 */
const firstBatch = (world: World, codes: string[], start: number): CodeBatch => ({
  id: world.newId(start),
  createdAt: start - 12 * DAY_MS,
  actorId: null,
  added: codes.length,
  duplicates: 0,
  invalid: 0,
  codes: new Set(codes),
  voided: 0,
})

/**
 * Goes through all the items and returns the first match, as the live object and not a copy:
 * changes to it change the shop. An unknown SKU throws, so a typing error in the sample data shows
 * at once.
 */
export function itemBySku(world: World, sku: string): ShopItem {
  const item = [...world.economy.items.values()].find((one) => one.sku === sku)
  if (!item) throw new Error(`no item ${sku}`)
  return item
}
