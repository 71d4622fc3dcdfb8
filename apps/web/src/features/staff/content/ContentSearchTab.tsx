/*
 * Holds the search form, the search that is running and the message whose context is open. Typing
 * changes only the form; submitting turns it into a search with startSearch, and the results read
 * that search. Choosing a channel in a result changes the form and searches at once. The context
 * dialog lies beside the results and can lead on to a request for private access.
 */
import type { Snowflake } from '@kelva/contract/records'
import { CONTENT_KINDS, type ContentPlace } from '@kelva/contract/staff/content'
import { Badge, Button, EmptyState, Input, Segmented } from '@kelva/ui'
import { type FormEvent, type Ref, useRef, useState } from 'react'
import { FIRST_DAY, useStaffI18n } from '../kit'
import { ContentSearchResults } from './ContentSearchResults'
import { MessageContextDialog } from './MessageContextDialog'
import {
  CONTENT_SEARCH_DEFAULTS,
  type ContentSearch,
  type ContentSearchForm,
  hasAuthor,
  hasPlace,
  startSearch,
} from './search'

interface ContentSearchTabProps {
  /** Opens the request for access to a private message; absent without the right to. */
  onAskAccess?: (messageId: Snowflake) => void
}

export function ContentSearchTab({ onAskAccess }: ContentSearchTabProps) {
  const { t } = useStaffI18n()
  const [form, setForm] = useState<ContentSearchForm>(CONTENT_SEARCH_DEFAULTS)
  // Null until the first submit, which shows the idle text. Afterwards it is separate from the
  // form, so typing does not change the results on screen.
  const [active, setActive] = useState<ContentSearch | null>(null)
  const [contextOf, setContextOf] = useState<Snowflake | null>(null)
  const searchButton = useRef<HTMLButtonElement>(null)

  function narrowTo({ channelId, channelName }: ContentPlace) {
    // Starts from the form as it is now, including edits not yet submitted. A channel without a
    // name is shown by its id.
    const narrowed = { ...form, channel: channelId, channelName: channelName ?? channelId }
    setForm(narrowed)
    // Takes the local object, because form keeps its old value until the next render.
    setActive(startSearch(narrowed))
    // The clicked element disappears with the old results. The new ones follow this button.
    searchButton.current?.focus()
  }

  // The results are keyed by the run, so a search with another run mounts them anew instead of
  // updating the old ones.
  return (
    <>
      <SearchForm
        form={form}
        searchButton={searchButton}
        onChange={setForm}
        onSubmit={() => setActive(startSearch(form))}
      />
      {active ? (
        <ContentSearchResults key={active.run} search={active} onContext={setContextOf} onChannel={narrowTo} />
      ) : (
        <EmptyState kind="no-search-results" size={100} headingLevel={2} title={t('content.idle')} description={null} />
      )}
      {contextOf && (
        <MessageContextDialog messageId={contextOf} onClose={() => setContextOf(null)} onAskAccess={onAskAccess} />
      )}
    </>
  )
}

interface SearchFormProps {
  form: ContentSearchForm
  /**
   * Belongs to the parent, which moves the focus here after narrowing to a channel.
   */
  searchButton: Ref<HTMLButtonElement>
  onChange: (form: ContentSearchForm) => void
  onSubmit: () => void
}

function SearchForm({ form, searchButton, onChange, onSubmit }: SearchFormProps) {
  const { t } = useStaffI18n()
  const { kind, channel, channelName } = form
  // Hands the parent a whole new form: the given fields replace the old ones and the rest stays.
  const change = (fields: Partial<ContentSearchForm>) => onChange({ ...form, ...fields })

  function submit(event: FormEvent) {
    // Without this the browser would send the form itself and load the page again.
    event.preventDefault()
    onSubmit()
  }

  // The fields follow the kind, but hiding one does not empty it: a chosen channel stays in the
  // form and its badge returns with a kind that has a place. The end date cannot be set before the
  // start date; with from at 2026-03-01 that day is its minimum, and without a start both use
  // FIRST_DAY.
  return (
    // Browsers must not store what is typed in the forms of this section.
    <form className="staff-search" role="search" autoComplete="off" onSubmit={submit}>
      <Segmented
        label={t('content.kind')}
        value={kind}
        options={CONTENT_KINDS.map((value) => ({ value, label: t(`content.kinds.${value}`) }))}
        onValueChange={(next) => change({ kind: next })}
      />
      <div className="staff-search-fields">
        <Input
          label={t('content.q')}
          help={t(`content.qHelp.${kind}`)}
          icon="search"
          type="search"
          maxLength={200}
          value={form.q}
          fieldClassName="is-wide"
          onChange={(event) => change({ q: event.target.value })}
        />
        {hasAuthor(kind) && (
          <Input
            label={t(`content.user.${kind}`)}
            help={t('content.userHelp')}
            icon="mention"
            maxLength={64}
            spellCheck={false}
            autoCapitalize="none"
            value={form.user}
            onChange={(event) => change({ user: event.target.value })}
          />
        )}
        {hasPlace(kind) && (
          <Input
            label={t('content.community')}
            help={t('content.communityHelp')}
            maxLength={100}
            value={form.community}
            onChange={(event) => change({ community: event.target.value })}
          />
        )}
        {(['from', 'to'] as const).map((end) => (
          <Input
            key={end}
            type="date"
            label={t(`content.${end}`)}
            min={(end === 'to' && form.from) || FIRST_DAY}
            value={form[end]}
            onChange={(event) => change({ [end]: event.target.value })}
          />
        ))}
      </div>
      {channel && hasPlace(kind) && (
        <div className="staff-search-channel">
          <Badge icon="text-channel">{t('content.channel', { name: channelName })}</Badge>
          <Button size="sm" variant="ghost" onClick={() => change({ channel: '', channelName: '' })}>
            {t('content.clearChannel')}
          </Button>
        </div>
      )}
      <div className="staff-search-foot">
        <Button
          ref={searchButton}
          type="submit"
          icon="search"
          // A double click must cause only one search, and one entry in the log.
          onClick={(event) => event.detail > 1 && event.preventDefault()}
        >
          {t('content.search')}
        </Button>
        <span className="qv-t-caption qv-c-3">{t('content.audited')}</span>
      </div>
    </form>
  )
}
