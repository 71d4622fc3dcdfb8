/*
 * Edits an item whose codes come from the provider, or makes a new one when no item is given. Two
 * queries feed the choices: the providers bring the products with their costs, and the games bring
 * the groups that an item can belong to. The form keeps just the SKU and the game id, and both are
 * looked up in the loaded lists at each render. Confirming builds the body from formOver with the
 * newest item, adds the source "provider" and refreshes the items and the games.
 */
import type { StaffMarketItem } from '@kelva/contract/staff/market'
import { SelectField } from '@kelva/ui'
import { LoadErrorCallout } from '../../../../shell/settingsKit'
import { MISSING, ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../../kit'
import { BilingualField } from '../../storefront/BilingualField'
import { useEditorForm } from '../../storefront/useEditorForm'
import { useUploads } from '../../storefront/useUploads'
import { formatTry } from '../../storefront/values'
import { saveItem, staffMarketKeys, useMarketProviders, useStaffMarketGames } from '../api'
import { BelowCostNote, EpinShowcaseFields, LiraField, ZelPriceField } from '../EpinFields'
import { epinBody, epinStart, isEpinComplete, pricesOf } from '../epinForm'
import { IconField, PositionField, SkuField } from '../ItemFields'
import { useNameIn } from '../useNameIn'
import '../../kit/staffGrids.css'

/**
 * A new item starts switched off, unlike a new pack in EpinPackageDialog, which starts enabled.
 */
const NEW_EPIN = { enabled: false, position: 200 }

interface ProviderEpinDialogProps {
  /**
   * Null makes a new item. Otherwise its values fill the form, and its Turkish name goes into the
   * title.
   */
  item: StaffMarketItem | null
  onClose: () => void
}

/** A code that the provider delivers at the moment of the sale. */
export function ProviderEpinDialog({ item, onClose }: ProviderEpinDialogProps) {
  const { t, lang } = useStaffI18n()
  const nameIn = useNameIn()
  const write = useStaffWrite()
  const { isUploading, onBusy } = useUploads()
  const providers = useMarketProviders()
  const games = useStaffMarketGames()
  // The body for saving comes from formOver with the newest item that saveItem passes in, not from
  // form. The source, the null cost and the reason are added after the spread, so they win over
  // fields of the same name from epinBody.
  const { form, change, formOver } = useEditorForm(item, (one: StaffMarketItem | null) => epinStart(one, NEW_EPIN))

  // Empty until the providers are loaded, and also when loading fails. In that case the dialog
  // stays open with an error and a retry above the fields.
  const products = providers.data?.products ?? []
  // Undefined when no product is chosen, while the list is loading, and when the SKU is not in the
  // list. The SelectField adds an option of its own for a SKU without a product, since a select
  // has no way to show a value that none of its options has. The empty option is stored as null,
  // which blocks the save.
  const product = products.find(({ sku }) => sku === form.providerSku)
  // Undefined as well while the games are loading, so form.gameId and not this value tells whether
  // a game is chosen. The game is optional: the empty option is stored as null and does not by
  // itself fail a check made here.
  const game = games.data?.games.find(({ id }) => id === form.gameId)
  const { price } = pricesOf(form)
  // Uses the provider's current cost, since this form has no cost field and saves a null cost. A
  // price of 12000 kurus and a cost of 10000 give 2000. Without a product or a price it is null,
  // and the note about a price below cost stays hidden. A negative margin shows that note but is
  // not part of canConfirm, whereas EpinPackageDialog refuses such a price.
  const margin = product && price !== null ? price - product.costTryKurus : null
  return (
    <ReasonConfirmDialog
      title={item ? t('market.editTitle', { name: item.name.tr }) : t('market.epin.new')}
      description={t('market.epin.dialogLead')}
      confirmLabel={t('actions.save')}
      canConfirm={isEpinComplete(form) && Boolean(form.providerSku) && !isUploading}
      onConfirm={(reason) =>
        write(
          () =>
            saveItem(item, (newest) => ({
              ...epinBody(formOver(newest)),
              source: 'provider',
              costTryKurus: null,
              reason,
            })),
          { done: null, refresh: [staffMarketKeys.items, staffMarketKeys.games] },
        )
      }
      onClose={onClose}
    >
      {providers.error && <LoadErrorCallout error={providers.error} onRetry={providers.refetch} />}
      <div className="staff-pair">
        <SkuField value={form.sku} onChange={(sku) => change({ sku })} />
        <SelectField
          label={t('market.epin.product')}
          value={form.providerSku ?? ''}
          onChange={({ currentTarget }) => change({ providerSku: currentTarget.value || null })}
        >
          <option value="">{t('market.epin.pickProduct')}</option>
          {/* A code that the provider does not list any more stays chosen until somebody picks another. */}
          {form.providerSku && !product && <option value={form.providerSku}>{form.providerSku}</option>}
          {products.map(({ sku, name, costTryKurus }) => (
            <option key={sku} value={sku}>
              {`${name} · ${formatTry(costTryKurus, lang)}`}
            </option>
          ))}
        </SelectField>
      </div>
      <BilingualField
        label={t('market.fields.name')}
        value={form.name}
        max={40}
        onChange={(name) => change({ name })}
      />
      <div className="staff-pair">
        <LiraField
          label={t('market.epin.price')}
          help={
            product
              ? t('market.epin.margin', {
                  cost: formatTry(product.costTryKurus, lang),
                  margin: margin === null ? MISSING : formatTry(margin, lang),
                })
              : t('market.epin.priceHelp')
          }
          value={form.price}
          onChange={(text) => change({ price: text })}
        />
        <ZelPriceField form={form} change={change} />
        <IconField value={form.icon} onChange={(icon) => change({ icon })} />
        <SelectField
          label={t('market.games.game')}
          value={form.gameId ?? ''}
          onChange={({ currentTarget }) => change({ gameId: currentTarget.value || null })}
        >
          <option value="">{t('market.epin.noGame')}</option>
          {/* Until the games are loaded, the chosen one must not look like "none". */}
          {form.gameId && !game && <option value={form.gameId}>{MISSING}</option>}
          {games.data?.games.map(({ id, name }) => (
            <option key={id} value={id}>
              {nameIn(name)}
            </option>
          ))}
        </SelectField>
        <PositionField value={form.position} onChange={(position) => change({ position })} />
      </div>
      <BilingualField
        label={t('market.fields.description')}
        value={form.description}
        max={140}
        rows={2}
        counter
        onChange={(description) => change({ description })}
      />
      <BelowCostNote show={margin !== null && margin < 0} />
      <EpinShowcaseFields form={form} change={change} currentImage={item?.image?.url} onBusy={onBusy} />
    </ReasonConfirmDialog>
  )
}
