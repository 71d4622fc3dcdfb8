import type { LocaleCode } from '@kelva/contract/records'
import type { ThemePreference } from '@kelva/tokens/themes'
import { Input, Segmented, useTheme, Wordmark } from '@kelva/ui'
import { memo, useDeferredValue, useEffect, useMemo, useState } from 'react'
import { findStories, type StoryGroup } from './findStories'
import { GALLERY_STORIES } from './stories'
import type { GalleryStory } from './story'
import './gallery.css'
import './layout.css'

const LANGUAGES = ['tr', 'en'] as const satisfies readonly LocaleCode[]

const anchorOf = (story: GalleryStory) => `story-${story.id}`

const THEMES: { value: ThemePreference; label: string }[] = [
  { value: 'midnight', label: 'Midnight' },
  { value: 'dusk', label: 'Dusk' },
  { value: 'light', label: 'Light' },
  { value: 'high-contrast', label: 'Kontrast' },
]

interface DevUiGalleryProps {
  locale: LocaleCode
  onLocaleChange: (locale: LocaleCode) => void
}

/** Every component, sample screen and rule of the brand on one page. */
export function DevUiGallery({ locale, onLocaleChange }: DevUiGalleryProps) {
  const { preference, setPreference } = useTheme()
  const [search, setSearch] = useState('')
  const groups = useMemo(() => findStories(GALLERY_STORIES, search), [search])
  // Neither opening nor typing waits for a hundred cards.
  const shownGroups = useDeferredValue<readonly StoryGroup[] | null>(groups, null)

  return (
    <div className="gallery qv-root">
      <aside className="gallery-nav" aria-label="Bileşenler">
        <div className="gallery-brand">
          <Wordmark height={20} />
          <span className="qv-t-caption qv-c-3">/dev/ui</span>
        </div>
        <Input
          size="sm"
          icon="search"
          placeholder="Bileşen ara"
          aria-label="Bileşen ara"
          value={search}
          onChange={(event) => {
            setSearch(event.target.value)
            // The results are shown from the top, however far down the page was.
            document.documentElement.scrollTop = 0
          }}
        />
        <StoryLinks groups={groups} />
      </aside>
      <main className="gallery-main">
        <header className="gallery-head">
          <h1 className="qv-t-h1">KELVA bileşenleri</h1>
          <span className="gallery-count qv-t-sm qv-c-3">{GALLERY_STORIES.length} örnek</span>
          <Segmented label="Tema" options={THEMES} value={preference} onValueChange={setPreference} />
          <Segmented label="Dil" options={LANGUAGES} value={locale} onValueChange={onLocaleChange} />
        </header>
        {shownGroups && <StoryCards groups={shownGroups} />}
      </main>
    </div>
  )
}

/** Plain links: the browser itself scrolls to a fragment, which the application's router would keep from it. */
const StoryLinks = memo(function StoryLinks({ groups }: { groups: readonly StoryGroup[] }) {
  // On a phone the list shows while the focus is in it; not every browser gives it to a pressed link.
  return (
    <div className="gallery-links" tabIndex={-1}>
      {groups.map(({ name, stories }) => (
        <div key={name}>
          <div className="gallery-links-head qv-t-micro qv-c-3" lang="en">
            {name}
          </div>
          {stories.map((story) => (
            <a key={story.id} href={`#${anchorOf(story)}`}>
              {story.title}
            </a>
          ))}
        </div>
      ))}
    </div>
  )
})

const StoryCards = memo(function StoryCards({ groups }: { groups: readonly StoryGroup[] }) {
  // The browser has looked for the card that the address names before any card was there.
  useEffect(() => {
    document.getElementById(location.hash.slice(1))?.scrollIntoView()
  }, [])

  return groups.map(({ name, stories }) => (
    <section key={name} className="gallery-group" aria-labelledby={`group-${name}`}>
      <h2 id={`group-${name}`} className="qv-t-h2" lang="en">
        {name}
      </h2>
      {stories.map((story) => (
        <StoryCard key={story.id} story={story} />
      ))}
    </section>
  ))
})

/** Rendered once, so that nothing around it resets a poll or closes a menu. */
const StoryCard = memo(function StoryCard({ story }: { story: GalleryStory }) {
  const { id, title, source = `design-system/components/${id}`, surface } = story
  return (
    <article id={anchorOf(story)} className="gallery-card" aria-label={title}>
      <header className="gallery-card-head">
        <h3 className="qv-t-h3">{title}</h3>
        <code className="qv-t-caption qv-c-3">{source}</code>
      </header>
      <div className={surface ? `gallery-surface gallery-surface--${surface}` : 'gallery-surface'}>
        {story.render()}
      </div>
    </article>
  )
})
