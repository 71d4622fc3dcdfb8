import { useToast } from '@kelva/ui'
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { refreshWallet, setWallet } from '../../../core/economy/wallet'
import { onEvents } from '../../../core/gateway/gateway'
import { useAfterReady } from '../../../core/gateway/useReady'
import { useGatewayStore } from '../../../core/realtime/store'
import { useEconomyVisible } from '../../../core/server/platformConfig'
import { ensureNamespaces, isNamespaceLoaded, useI18nNamespace } from '../../../core/texts/i18n'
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

  useEffect(() => {
    if (!isVisible) return
    void refreshWallet()
    // The balance changes before the texts for the notice are loaded.
    void ensureNamespaces(['market'])
  }, [isVisible])

  // No event reports what happened between two sessions.
  useAfterReady(() => {
    if (!isVisible) return
    void refreshWallet()
    rereadMarket(cache)
  })

  useEffect(
    () =>
      onEvents({
        WALLET_UPDATE({ balance, pending, earned }) {
          setWallet({ balance, pending })
          rereadMarket(cache)
          if (!earned || !isTold || !isNamespaceLoaded('market')) return
          toast({
            id: 'zel-earned',
            tone: 'success',
            icon: 'sparkle',
            title: t('toast.earned', { amount: earned.amount }),
            sub: (earned.ruleCode && t(`rules.names.${earned.ruleCode}`, { defaultValue: '' })) || undefined,
          })
        },
        // A verified address or phone unlocks purchases that are closed to new accounts.
        USER_UPDATE({ id }) {
          if (id === useGatewayStore.getState().me?.id) rereadMarket(cache)
        },
      }),
    [cache, isTold, t, toast],
  )
  return null
}
