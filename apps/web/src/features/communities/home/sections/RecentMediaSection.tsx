/*
 * Shows the first few images of a community as tiles and opens all of them in a lightbox. The
 * tiles and the "all" button share one state, the index of the open image, which the lightbox also
 * changes when the user moves on.
 */
import { Button, Cover, Lightbox, type LightboxItem } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'

/**
 * Images after the third have no tile and are reached through the lightbox.
 */
const TILES = 3
/**
 * Added to the position to get an image's seed, so the three tiles have 11, 12 and 13.
 */
const FIRST_SEED = 11

export function RecentMediaSection({ home }: HomeSectionProps) {
  const { t } = useTranslation('community')
  // Null means closed. The index counts in the full list; tile positions match it because the
  // slice starts at 0.
  const [openIndex, setOpenIndex] = useState<number | null>(null)
  const items: LightboxItem[] = home.media.map(({ id, url, art, filename, width, height }, index) => ({
    id,
    kind: 'image',
    src: url,
    art,
    seed: index + FIRST_SEED,
    filename,
    width,
    height,
    alt: filename,
  }))
  return (
    <HomeSectionFrame
      title={t('home.media')}
      action={
        items.length > 0 && (
          <Button variant="ghost" size="sm" onClick={() => setOpenIndex(0)}>
            {t('home.all')}
          </Button>
        )
      }
      emptyText={t('home.noMedia')}
    >
      {items.length > 0 && (
        <div className="chome-media">
          {items.slice(0, TILES).map(({ id, src = null, art = null, seed, filename }, index) => (
            <button
              key={id}
              type="button"
              aria-label={t('home.openImage', { index: index + 1, name: filename })}
              onClick={() => setOpenIndex(index)}
            >
              <Cover image={{ src, art }} seed={seed} />
            </button>
          ))}
        </div>
      )}
      {openIndex !== null && (
        <Lightbox
          items={items}
          index={openIndex}
          onIndexChange={setOpenIndex}
          open
          onOpenChange={(open) => !open && setOpenIndex(null)}
        />
      )}
    </HomeSectionFrame>
  )
}
