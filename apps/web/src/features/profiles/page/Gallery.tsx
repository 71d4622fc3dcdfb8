import { Button, Cover, type LightboxItem, SectionTitle } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'

const PREVIEW_COUNT = 8

interface GalleryProps {
  pictures: readonly LightboxItem[]
  isSelf: boolean
  onOpen: (index: number) => void
}

/** The first pictures, with a button that shows all. */
export function GalleryPreview({ onShowAll, ...gallery }: GalleryProps & { onShowAll: () => void }) {
  const { t } = useI18nNamespace('social')
  const hasMore = gallery.pictures.length > PREVIEW_COUNT
  return (
    <Gallery
      {...gallery}
      pictures={gallery.pictures.slice(0, PREVIEW_COUNT)}
      count={gallery.pictures.length}
      action={
        hasMore && (
          <Button size="sm" variant="ghost" onClick={onShowAll}>
            {t('profile.all')}
          </Button>
        )
      }
    />
  )
}

export const GalleryTab = (gallery: GalleryProps) => <Gallery {...gallery} count={gallery.pictures.length} />

function Gallery({
  pictures,
  count,
  isSelf,
  onOpen,
  action,
}: GalleryProps & { count: number; action?: React.ReactNode }) {
  const { t } = useI18nNamespace('social')
  return (
    <section className="prof-section" aria-labelledby="profile-gallery">
      <SectionTitle
        id="profile-gallery"
        title={t('profile.gallery')}
        sub={count > 0 && t('profile.galleryCount', { count })}
        action={action}
      />
      {count === 0 ? (
        <p className="qv-t-sm qv-c-3">{t(isSelf ? 'profile.galleryEmptySelf' : 'profile.galleryEmpty')}</p>
      ) : (
        <div className="prof-gallery">
          {pictures.map(({ id, src = null, art = null, seed, alt }, index) => (
            <button key={id} type="button" aria-label={alt} onClick={() => onOpen(index)}>
              <Cover image={{ src, art }} seed={seed} />
            </button>
          ))}
        </div>
      )}
    </section>
  )
}
