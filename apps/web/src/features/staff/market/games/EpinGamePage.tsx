/*
 * Shows one game's packs or, once a pack is opened, the stock of its codes in their place. Both
 * views share the heading and the back button, and `visited` decides between them. The packs are
 * filtered from the list of all market items, and the open one is looked up in that result at each
 * render. Opening a row sets `visited`, and going back leads first to the packs and then to
 * onBack. A separate state opens the dialogs for the game and for a pack.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffEpinGame, StaffMarketItem } from '@kelva/contract/staff/market'
import { Badge, Button, EmptyState, useClosedByBack } from '@kelva/ui'
import { useState } from 'react'
import { recordRow } from '../../../../shell/parts/recordRow'
import { formatStaffNumber, MISSING, StaffBlock, StaffData, StaffTable, useStaffI18n } from '../../kit'
import { formatTry } from '../../storefront/values'
import { useStaffMarketItems } from '../api'
import { SaleBadge } from '../catalog/MarketCatalogTab'
import { Thing } from '../Thing'
import { useNameIn } from '../useNameIn'
import { CodeStockPanel } from './CodeStockPanel'
import { EpinGameDialog } from './EpinGameDialog'
import { EpinPackageDialog } from './EpinPackageDialog'
import { GameLogo } from './GameLogo'
import { leaving, type Visited } from './visited'
import '../staffMarket.css'

/**
 * A package with a null item is a new one; the dialog then takes its game from the page's gameId.
 */
type Editing = { kind: 'game' } | { kind: 'package'; item: StaffMarketItem | null }

/**
 * The page holds no copy of the game: heading, logo and dialog use the one passed in, so a change
 * shows when the parent passes a newer one.
 */
interface EpinGamePageProps {
  game: StaffEpinGame
  canEdit: boolean
  onBack: () => void
}

/** One game with its packs, or the codes of one pack. */
export function EpinGamePage({ game, canEdit, onBack }: EpinGamePageProps) {
  const { t } = useStaffI18n()
  const nameIn = useNameIn()
  const query = useStaffMarketItems()
  // Stays null until a pack is opened. It also steers the focus: the back button asks for it on
  // arrival and while a pack is open. With nothing open and a visited pack remembered, the button
  // leaves the focus to that pack's row.
  const [visited, setVisited] = useState<Visited>(null)
  const [editing, setEditing] = useState<Editing | null>(null)
  const close = () => setEditing(null)

  // Before the data arrives this is an empty list, so the lines below need no check of their own.
  // Packs from a provider that belong to the game are included as well, and are told apart later
  // by their null count.
  const packages = query.data?.items.filter(({ kind, gameId }) => kind === 'EPIN' && gameId === game.id) ?? []
  // Looking the pack up by id, instead of keeping the item in state, means that refreshed data
  // reaches the heading and the stock panel. If the pack is no longer in the list, `open` becomes
  // undefined and the page shows the packs again.
  const open = packages.find(({ id }) => visited?.isOpen && id === visited.id)
  // The button and useClosedByBack get the same function, so both ways back take the same single
  // step: from the codes to the packs, or from the packs to the games.
  const goBack = open ? () => setVisited(leaving) : onBack
  useClosedByBack(true, goBack)
  return (
    <>
      <div>
        <Button
          // The element that was clicked to come here is gone, so this button gets the focus.
          key={open?.id}
          autoFocus={open !== undefined || visited === null}
          size="sm"
          variant="ghost"
          icon="back"
          onClick={goBack}
        >
          {t(open ? 'market.games.backToPackages' : 'market.games.backToGames')}
        </Button>
      </div>
      <StaffBlock
        titleId="staff-market-game"
        title={
          <span className="staff-thing">
            <GameLogo game={game} size={40} />
            {[game, open].flatMap((one) => (one ? nameIn(one.name) : [])).join(' · ')}
          </span>
        }
        actions={
          canEdit &&
          !open && (
            <>
              <Button size="sm" variant="secondary" onClick={() => setEditing({ kind: 'game' })}>
                {t('market.games.edit')}
              </Button>
              <Button size="sm" icon="plus" onClick={() => setEditing({ kind: 'package', item: null })}>
                {t('market.games.newPackage')}
              </Button>
            </>
          )
        }
      >
        {!open && (
          <StaffData query={query} rows={3}>
            {() => (
              <Packages
                packages={packages}
                visitedId={visited?.id}
                onOpen={(id) => setVisited({ id, isOpen: true })}
                onEdit={canEdit ? (item) => setEditing({ kind: 'package', item }) : undefined}
              />
            )}
          </StaffData>
        )}
      </StaffBlock>
      {open && <CodeStockPanel item={open} canEdit={canEdit} />}
      {editing?.kind === 'game' && <EpinGameDialog game={game} onClose={close} />}
      {editing?.kind === 'package' && <EpinPackageDialog item={editing.item} gameId={game.id} onClose={close} />}
    </>
  )
}

/**
 * visitedId is the pack that was opened last, whether or not it is still open. An absent onEdit
 * means that the viewer may not edit.
 */
interface PackagesProps {
  packages: StaffMarketItem[]
  visitedId: Snowflake | undefined
  onOpen: (id: Snowflake) => void
  onEdit?: (item: StaffMarketItem) => void
}

/**
 * The last column is there for every viewer, unlike in the catalog, because it holds the button
 * that opens the codes; only the edit button inside it depends on onEdit.
 */
function Packages({ packages, visitedId, onOpen, onEdit }: PackagesProps) {
  const { t } = useStaffI18n()
  if (packages.length === 0) {
    return (
      <EmptyState
        kind="no-messages"
        size={90}
        headingLevel={3}
        title={t('market.games.noPackages')}
        description={t('market.games.noPackagesHelp')}
      />
    )
  }
  return (
    <StaffTable
      labelledBy="staff-market-game"
      columns={[
        { label: t('market.item') },
        { label: t('market.price') },
        { label: t('market.games.available') },
        { label: t('market.state') },
        { label: t('market.games.codes'), hidden: true },
      ]}
    >
      {packages.map((item) => (
        <PackageRow
          key={item.id}
          item={item}
          wasOpen={item.id === visitedId}
          onOpen={() => onOpen(item.id)}
          onEdit={onEdit && (() => onEdit(item))}
        />
      ))}
    </StaffTable>
  )
}

interface PackageRowProps {
  item: StaffMarketItem
  wasOpen: boolean
  onOpen: () => void
  onEdit?: () => void
}

/**
 * A null count marks a pack whose codes come from a provider: the row says so, and its last cell
 * stays empty, with nothing to open or edit here. Otherwise the threshold counts as low, as in the
 * stock panel. With a threshold of 5, 6 codes show no badge, 5 show the warning and 0 the danger
 * badge.
 */
const PackageRow = recordRow(function PackageRow({ item, wasOpen, onOpen, onEdit }: PackageRowProps) {
  const { t, lang } = useStaffI18n()
  const nameIn = useNameIn()
  const { priceTryKurus, priceZel, costTryKurus, available } = item
  // The comparisons with null yield false for a missing value, and the filter drops it; a price of
  // 0 still gives a text and stays. With a Zel price and no cost, one part follows the main price,
  // and with neither the caption is empty.
  const more = [
    priceZel !== null && t('market.zel', { value: formatStaffNumber(priceZel, lang) }),
    costTryKurus !== null && t('market.epin.cost', { value: formatTry(costTryKurus, lang) }),
  ].filter(Boolean)
  return (
    <tr>
      <td>
        <Thing name={nameIn(item.name)} sub={item.sku} />
      </td>
      <td>
        {priceTryKurus === null ? MISSING : formatTry(priceTryKurus, lang)}
        <span className="qv-t-caption qv-c-3">{more.map((text) => ` · ${text}`)}</span>
      </td>
      <td>
        {available === null ? (
          t('market.games.fromProvider')
        ) : (
          <span className="staff-cell">
            {formatStaffNumber(available, lang)}
            {available <= item.lowStockThreshold && (
              <Badge tone={available > 0 ? 'warning' : 'danger'}>
                {t(available > 0 ? 'market.games.low' : 'market.games.out')}
              </Badge>
            )}
          </span>
        )}
      </td>
      <td>
        <SaleBadge enabled={item.enabled} />
      </td>
      <td>
        {available !== null && (
          <span className="staff-cell">
            <Button size="sm" variant="secondary" autoFocus={wasOpen} onClick={onOpen}>
              {t('market.games.codes')}
            </Button>
            {onEdit && (
              <Button size="sm" variant="ghost" onClick={onEdit}>
                {t('actions.edit')}
              </Button>
            )}
          </span>
        )}
      </td>
    </tr>
  )
}, 'tr')
