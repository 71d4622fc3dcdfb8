/*
 * Turns the entries that railRowsSelector derives from the gateway store into one vertical list of
 * community links and foldable folders. A community row leads to its own page, while a folder row
 * is a button that shows or hides a nested list built from the same community rows. Both kinds are
 * put together from RowFace, RowText and RowMarks, so a change to one of those parts shows in
 * both. The context menus get their items from a function that reads the store with getState, so
 * the rows need no subscription to what the menus use.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import {
  Button,
  CommunityIcon,
  ContextMenu,
  Count,
  EmptyState,
  Icon,
  IconButton,
  joinClassNames,
  Tooltip,
  Topbar,
  Verified,
} from '@kelva/ui'
import { capCount, useFormatCount } from '@kelva/ui/counts'
import { type ComponentPropsWithRef, type CSSProperties, type ReactNode, useMemo } from 'react'
import { Link, useNavigate } from 'react-router'
import { useSessionStore } from '../../core/account/session'
import { setFolderOpen, useOpenFolders } from '../../core/communities/folders'
import { openModal } from '../../core/frame/shellStores'
import { useGatewayStore } from '../../core/realtime/store'
import { hasPage } from '../../core/routes/pages'
import { useI18nNamespace } from '../../core/texts/i18n'
import { communityMenuItems } from '../../shell/menus/communityMenu'
import { folderMenuItems } from '../../shell/menus/folderMenu'
import { type RailEntryView, type RailFolderView, railRowsSelector } from '../../shell/railRows'
import './communityList.css'

/**
 * Limits the small icons on a folder's face, not the folder itself: with 7 communities the face
 * shows the first 4, while the text beside it counts 7 and the opened list holds all 7.
 */
const SHOWN_IN_FOLDER = 4

/** The communities and folders of the rail, as rows of a page for phones. */
export function CommunityListPage() {
  const { t } = useI18nNamespace('mobile')
  const navigate = useNavigate()
  // The empty dependency list keeps one selector function for the life of the page. Without
  // useMemo each render would build a new selector and hand that to the store hook.
  const rows = useGatewayStore(useMemo(() => railRowsSelector(null, null), []))
  // The session hook stands to the left of && so that it runs on every render. With hasPage first,
  // a false result would skip the hook and break React's rule of a fixed hook order.
  const isStaff = useSessionStore((state) => Boolean(state.me?.staffRole)) && hasPage('/staff')
  // Tells an empty list from one that has not arrived. With no rows and ready still false, the
  // page shows just its top bar, so the empty state does not flash up during loading.
  const isReady = useGatewayStore((state) => state.ready)

  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('communities.title')}>
      <Topbar
        icon="communities"
        title={t('communities.title')}
        actions={
          <>
            {isStaff && <IconButton icon="admin" label={t('communities.admin')} onClick={() => navigate('/staff')} />}
            <IconButton icon="discover" label={t('communities.discover')} onClick={() => navigate('/discover')} />
            <IconButton
              icon="add-community"
              label={t('communities.create')}
              onClick={() => openModal({ kind: 'create-community' })}
            />
          </>
        }
      />
      {rows.length > 0 && (
        <ul className="clist-rows" aria-label={t('communities.title')}>
          {rows.map((row) =>
            row.kind === 'folder' ? (
              <FolderRow key={row.key} view={row.view} />
            ) : (
              <li key={row.key}>
                <CommunityRow view={row.view} />
              </li>
            ),
          )}
        </ul>
      )}
      {rows.length === 0 && isReady && (
        <EmptyState
          kind="no-communities"
          description={t('communities.empty')}
          action={
            <Button variant="secondary" icon="discover" onClick={() => navigate('/discover')}>
              {t('communities.discover')}
            </Button>
          }
        />
      )}
    </main>
  )
}

/**
 * Returns no list item of its own, because it is used both at the top level and inside a folder;
 * the caller has to wrap it in an li.
 */
function CommunityRow({ view }: { view: RailEntryView }) {
  const { t } = useI18nNamespace('mobile')
  const { t: communityText } = useI18nNamespace('community')
  const navigate = useNavigate()
  const formatCount = useFormatCount()
  // mentions may be absent from the view, and the default of 0 gives RowMarks the number it
  // compares with.
  const { community, unread, mentions = 0 } = view
  const { id, name, verified, memberCount, onlineCount } = community
  // The label replaces the link's content for screen readers, and the dot is hidden from them, so
  // the unread state has to be said here. Mentions win over unread: an unread community with 3
  // mentions gets the mentions text with count 3, one with 0 mentions gets the unread text, and a
  // read one gets its bare name.
  const label = mentions
    ? t('communities.rowMentions', { name, count: mentions })
    : unread
      ? t('communities.rowUnread', { name })
      : name
  return (
    <ContextMenu
      items={() => communityMenuItems(useGatewayStore.getState(), id, communityText, navigate, 'context')}
      label={t('community.menu')}
    >
      <Link to={`/c/${id}`} className={joinClassNames('clist-row', unread && 'is-unread')} aria-label={label}>
        <RowFace unread={unread && !mentions}>
          <CommunityIcon community={community} size={48} radius={14} />
        </RowFace>
        <RowText
          name={name}
          mark={verified && <Verified size={14} />}
          meta={
            <>
              {t('communities.members', { value: formatCount(memberCount ?? 0) })}
              {' · '}
              <span className="clist-online" aria-hidden="true" />
              {t('communities.online', { value: formatCount(onlineCount ?? 0) })}
            </>
          }
        />
        <RowMarks inVoice={view.inVoice} mentions={mentions} chevron="chevron-right" />
      </Link>
    </ContextMenu>
  )
}

/**
 * Unlike CommunityRow this renders the li itself, since the button and the nested list it controls
 * belong to the same list item.
 */
function FolderRow({ view }: { view: RailFolderView }) {
  const { t } = useI18nNamespace('mobile')
  const { t: communityText } = useI18nNamespace('community')
  const { folder, name, items, unread, mentions, inVoice } = view
  // Whether a folder is open is kept outside this component, in the folders module, and the click
  // handler writes the opposite of the value read here.
  const isOpen = useOpenFolders().has(folder.id)
  // Ties the button to the nested list. aria-controls is set just while the folder is open,
  // because the list is not in the document otherwise and the id would point at nothing.
  const listId = `clist-folder-${folder.id}`
  // When this is empty the style is left out altogether, so --folder-color is not set on the row.
  // The cast below is needed because CSSProperties does not know custom properties.
  const tint = roleColorVar(folder.color)
  const label = mentions
    ? t('communities.folderMentions', { name, count: mentions })
    : t(unread ? 'communities.folderUnread' : 'communities.folderLabel', { name })
  return (
    <li className="clist-folder" style={tint ? ({ '--folder-color': tint } as CSSProperties) : undefined}>
      <ContextMenu items={() => folderMenuItems(useGatewayStore.getState(), folder.id, communityText)} label={name}>
        <RowButton
          className={joinClassNames('clist-row', unread && 'is-unread')}
          aria-label={label}
          aria-expanded={isOpen}
          aria-controls={isOpen ? listId : undefined}
          onClick={() => setFolderOpen(folder.id, !isOpen)}
        >
          <RowFace unread={unread && !mentions}>
            <span className="clist-grid">
              {items.slice(0, SHOWN_IN_FOLDER).map(({ community }) => (
                <CommunityIcon key={community.id} community={community} size={20} radius={6} />
              ))}
            </span>
          </RowFace>
          <RowText name={name} meta={t('communities.folderMeta', { count: items.length })} />
          <RowMarks inVoice={inVoice} mentions={mentions} chevron={isOpen ? 'chevron-down' : 'chevron-right'} />
        </RowButton>
      </ContextMenu>
      {isOpen && (
        <ul id={listId} className="clist-rows clist-sub" aria-label={name}>
          {items.map((item) => (
            <li key={item.community.id}>
              <CommunityRow view={item} />
            </li>
          ))}
        </ul>
      )}
    </li>
  )
}

/**
 * Passes on whatever it receives, ref included, so anything a wrapper adds to its child reaches
 * the real button. The type comes before the spread, so a type given by the caller would win.
 */
const RowButton = (props: ComponentPropsWithRef<'button'>) => <button type="button" {...props} />

/**
 * Callers pass unread only when there are no mentions, so a row shows either the dot or the count
 * from RowMarks, not both.
 */
const RowFace = ({ unread, children }: { unread: boolean; children: ReactNode }) => (
  <span className="clist-face">
    {children}
    {unread && <span className="clist-dot" aria-hidden="true" />}
  </span>
)

/**
 * The mark sits outside the truncated span, so a long name is shortened while the badge after it
 * stays visible.
 */
const RowText = ({ name, mark, meta }: { name: string; mark?: ReactNode; meta: ReactNode }) => (
  <span className="clist-text">
    <span className="clist-name">
      <span className="qv-truncate">{name}</span>
      {mark}
    </span>
    <span className="qv-t-sm qv-c-3 qv-truncate">{meta}</span>
  </span>
)

interface RowMarksProps {
  inVoice: boolean
  mentions: number
  chevron: 'chevron-right' | 'chevron-down'
}

/**
 * The count is guarded with mentions > 0 rather than mentions alone, because React would print a
 * bare 0 as text.
 */
function RowMarks({ inVoice, mentions, chevron }: RowMarksProps) {
  const { t } = useI18nNamespace('mobile')
  return (
    <>
      {inVoice && (
        <Tooltip content={t('communities.inVoice')}>
          <span className="clist-voice">
            <Icon name="speaker" size={16} />
            <span className="qv-sr">{t('communities.inVoice')}</span>
          </span>
        </Tooltip>
      )}
      {mentions > 0 && <Count>{capCount(mentions)}</Count>}
      <Icon name={chevron} size={18} className="qv-c-3" />
    </>
  )
}
