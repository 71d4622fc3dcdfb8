import type { GatewayConnectionState } from '@kelva/contract/protocol'
import { Banner, type BannerProps, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { gateway } from '../core/gateway/gateway'
import { useGatewayStore } from '../core/realtime/store'

const LOOKS: Partial<Record<GatewayConnectionState, Pick<BannerProps, 'tone' | 'icon'>>> = {
  offline: { tone: 'warning', icon: 'connection' },
  connecting: { tone: 'warning', icon: 'refresh' },
  reconnecting: { tone: 'warning', icon: 'refresh' },
  disconnected: { tone: 'danger', icon: 'refresh' },
}

/** Shows why nothing new arrives. */
export function ConnectionBanner() {
  const { t } = useTranslation('shell')
  const connection = useGatewayStore((state) => state.connection)
  const isFirstConnection = useGatewayStore((state) => !state.ready) && connection === 'connecting'
  const look = LOOKS[connection]
  if (!look || isFirstConnection) return null
  return (
    <div className="shell-banner">
      <Banner
        {...look}
        action={
          connection === 'disconnected' && (
            <Button size="sm" variant="secondary" onClick={() => gateway.retry()}>
              {t('connection.retry')}
            </Button>
          )
        }
      >
        {t(`connection.${connection}`)}
      </Banner>
    </div>
  )
}
