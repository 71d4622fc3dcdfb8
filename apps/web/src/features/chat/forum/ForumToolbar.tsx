/*
 * Draws the controls above a forum's list and the row of tags that narrows it; TagLabel also
 * serves the tag picker for new posts. Nothing here holds state: each control shows a prop and
 * reports through a callback, so a change becomes visible only once the parent has stored it.
 */
import type { ForumTag, Snowflake } from '@kelva/contract/records'
import { Button, Chip, Icon, Input, Menu, Segmented } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { FORUM_SORTS, type ForumSort } from './forumPosts'
import type { ForumLayout } from './forumStorage'

/** What the server takes. */
const SEARCH_LENGTH = 100

interface ForumToolbarProps {
  search: string
  onSearchChange: (search: string) => void
  sort: ForumSort
  onSortChange: (sort: ForumSort) => void
  archived: boolean
  onArchivedChange: (archived: boolean) => void
  layout: ForumLayout
  onLayoutChange: (layout: ForumLayout) => void
  /**
   * Placed after the layout switch; the forum list puts its button for a new post here.
   */
  children?: ReactNode
}

/** Search, order and look of a forum's list. */
export function ForumToolbar(props: ForumToolbarProps) {
  const { search, onSearchChange, sort, onSortChange, archived, onArchivedChange, layout, onLayoutChange } = props
  const { t } = useTranslation('threads')
  // The menu button names the current sort and adds a short word while archived posts are shown,
  // so both settings can be read with the menu closed. The layout options show icons, with labels
  // for screen readers only.
  return (
    <div className="forum-tools">
      <Input
        size="sm"
        icon="search"
        type="search"
        aria-label={t('forum.search')}
        placeholder={t('forum.search')}
        maxLength={SEARCH_LENGTH}
        value={search}
        onChange={(event) => onSearchChange(event.target.value)}
      />
      <Menu
        label={t('forum.sortLabel')}
        align="end"
        items={[
          ...FORUM_SORTS.map((id) => ({
            id,
            label: t(`forum.sort.${id}`),
            checked: id === sort,
            onSelect: () => onSortChange(id),
          })),
          '-',
          {
            id: 'archived',
            icon: 'save',
            label: t('forum.showArchived'),
            checked: archived,
            // A switch among the sort entries: it flips the flag and leaves the order as it is.
            onSelect: () => onArchivedChange(!archived),
          },
        ]}
      >
        <Button size="sm" variant="secondary" icon="filter" iconRight="chevron-down">
          {t(`forum.sort.${sort}`)}
          {archived && ` · ${t('forum.archivedShort')}`}
        </Button>
      </Menu>
      <Segmented
        label={t('forum.layout')}
        value={layout}
        onValueChange={onLayoutChange}
        options={[
          { value: 'list', icon: 'list', label: <span className="qv-sr">{t('forum.layoutList')}</span> },
          { value: 'grid', icon: 'grid', label: <span className="qv-sr">{t('forum.layoutGrid')}</span> },
        ]}
      />
      {props.children}
    </div>
  )
}

interface ForumTagsProps {
  tags: readonly ForumTag[]
  value: Snowflake | null
  onChange: (tag: Snowflake | null) => void
}

/** Narrows a forum's list to one tag. */
export function ForumTags({ tags, value, onChange }: ForumTagsProps) {
  const { t } = useTranslation('threads')
  // Null stands for all tags, and at most one tag is set. With 7 selected, a click on 9 reports 9,
  // while another click on 7 reports null and so lifts the filter.
  return (
    <fieldset className="forum-tags" aria-label={t('forum.tags')}>
      <Chip selected={value === null} onClick={() => onChange(null)}>
        {t('forum.allTags')}
      </Chip>
      {tags.map((tag) => (
        <Chip key={tag.id} selected={tag.id === value} onClick={() => onChange(tag.id === value ? null : tag.id)}>
          <TagLabel tag={tag} />
        </Chip>
      ))}
    </fieldset>
  )
}

/**
 * Screen readers get the name without the emoji. The lock marks moderated tags.
 */
export function TagLabel({ tag: { emoji, name, moderated } }: { tag: ForumTag }) {
  return (
    <>
      {emoji && <span aria-hidden="true">{emoji}</span>}
      {name}
      {moderated && <Icon name="lock" size={12} />}
    </>
  )
}
