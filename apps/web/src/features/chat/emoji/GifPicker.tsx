/*
 * Shows a search field above a grid of GIFs and hands the chosen one to the caller. Typed text is
 * trimmed and debounced into a query, which together with the language keys the request; an empty
 * query asks for the popular GIFs. The body then shows a failure, placeholders, an empty notice or
 * the list, depending on the state of that request.
 */
import { EmptyState, Input, Skeleton } from '@kelva/ui'
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { fetchGifs, GIF_LIMITS, type GifResult } from './api'
import './gifs.css'

const PLACEHOLDERS = 6

interface GifPickerProps {
  /**
   * Read only on mounting, as the first value of the text state. A caller that wants a new value
   * to take effect has to remount the picker, as EmojiPopover does with `key`.
   */
  initialQuery?: string
  /** On phones the keyboard would cover the GIFs. */
  autoFocus: boolean
  onPick: (gif: GifResult) => void
}

export function GifPicker({ initialQuery = '', autoFocus, onPick }: GifPickerProps) {
  const { t } = useI18nNamespace('chat')
  const language = useLanguage()
  const [text, setText] = useState(initialQuery)
  // Trimmed before the debounce, so a space typed after "cat" leaves the query as it is and starts
  // no request.
  const query = useDebouncedValue(text.trim())
  const { data, isError, isFetching, isPlaceholderData } = useQuery({
    queryKey: ['gifs', language, query],
    // React Query aborts this signal when the key changes before the answer has come, so passing
    // it on lets the request for outdated words be cancelled.
    queryFn: ({ signal }) => fetchGifs(query, language, signal),
    placeholderData: keepPreviousData,
  })
  // The results of the last search stay until the next ones are there, and must not count as empty for the new search.
  const isSearching = isPlaceholderData || text.trim() !== query

  // The failure is checked before the data because a failed refetch can leave older data in place.
  // Placeholders replace an empty list only during a search; a list with entries stays visible.
  return (
    <div className="chat-gifs">
      <Input
        size="sm"
        icon="search"
        autoFocus={autoFocus}
        placeholder={t('gif.search')}
        aria-label={t('gif.search')}
        maxLength={GIF_LIMITS.queryLength}
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      <div className="chat-gifs-body" aria-busy={isFetching}>
        {isError ? (
          <p role="alert" className="chat-gifs-failed">
            {t('gif.failed')}
          </p>
        ) : !data || (data.length === 0 && isSearching) ? (
          <div className="chat-gifs-list" aria-hidden="true">
            {Array.from({ length: PLACEHOLDERS }, (_, index) => (
              <Skeleton key={index} h={96} r={8} />
            ))}
          </div>
        ) : data.length === 0 ? (
          <EmptyState kind="no-search-results" size={80} headingLevel={3} title={t('gif.empty')} description={null} />
        ) : (
          <ul className="chat-gifs-list" aria-label={query ? t('gif.results', { q: query }) : t('gif.trending')}>
            {data.map((gif) => (
              <li key={gif.id}>
                <button
                  type="button"
                  className="chat-gifs-item"
                  aria-label={gif.title || t('gif.untitled')}
                  onClick={() => onPick(gif)}
                >
                  <img
                    src={gif.previewUrl}
                    alt=""
                    loading="lazy"
                    draggable={false}
                    width={gif.width || undefined}
                    height={gif.height || undefined}
                  />
                </button>
              </li>
            ))}
          </ul>
        )}
      </div>
      <p className="chat-gifs-source">{t('gif.poweredBy')}</p>
    </div>
  )
}
