import type { GatewayEvents } from '@kelva/contract/gatewayEvents'
import { useToast } from '@kelva/ui'
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect } from 'react'
import { refreshWallet, setWallet } from '../../../core/economy/wallet'
import { onEvents, onNews } from '../../../core/gateway/gateway'
import { useAfterReady } from '../../../core/gateway/useReady'
import { useGatewayStore } from '../../../core/realtime/store'
import { useEconomyVisible } from '../../../core/server/platformConfig'
import { ensureNamespaces, useI18nNamespace } from '../../../core/texts/i18n'
import { marketKeys } from '../api'

/** What can be bought depends on the balance, and the wallet's history explains it. */
function rereadMarket(cache: QueryClient): void {
  void cache.invalidateQueries({ queryKey: marketKeys.all })
}

/** Keeps the balance live on every page and shows notices of earnings. */
export function WalletUpdateHost() {
  const { t } = useI18nNamespace('market')
  const { toast } = useToast()
  const cache = useQueryClient()
  const isVisible = useEconomyVisible()
  const isTold = useGatewayStore((state) => state.settings?.notifications.zelToasts !== false)

  const readAgain = useCallback(() => {
    if (!isVisible) return
    void refreshWallet()
    rereadMarket(cache)
  }, [isVisible, cache])
  // The first page may have read the market before events were followed.
  useEffect(readAgain, [readAgain])
  // No event reports what happened between two sessions.
  useAfterReady(readAgain)

  useEffect(() => {
    // The public settings may come late: until then the news are kept.
    if (!isVisible) return
    async function tellEarning({ amount, ruleCode }: NonNullable<GatewayEvents['WALLET_UPDATE']['earned']>) {
      await ensureNamespaces(['market'])
      toast({
        id: 'zel-earned',
        tone: 'success',
        icon: 'sparkle',
        title: t('toast.earned', { amount }),
        sub: (ruleCode && t(`rules.names.${ruleCode}`, { defaultValue: '' })) || undefined,
      })
    }
    return onNews({
      WALLET_UPDATE({ balance, pending, earned }) {
        setWallet({ balance, pending })
        rereadMarket(cache)
        if (earned && isTold) void tellEarning(earned)
      },
    })
  }, [cache, isVisible, isTold, t, toast])

  useEffect(
    () =>
      onEvents({
        // A verified address or phone unlocks purchases that are closed to new accounts.
        USER_UPDATE({ id }) {
          if (id === useGatewayStore.getState().me?.id) rereadMarket(cache)
        },
      }),
    [cache],
  )
  return null
}
