import type { ChannelSalon } from '@kelva/contract/cinema'
import type { GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useState } from 'react'
import { onEvents } from '../../../core/gateway/gateway'
import { cinemaApi } from '../api'

/** The salon that runs in a conversation or channel; null while there is none, and until it is known. */
export function useChannelSalon(channelId: Snowflake): ChannelSalon | null {
  const [known, setKnown] = useState<GatewayEvents['CINEMA_CHANNEL_UPDATE'] | null>(null)
  useEffect(() => {
    /** Counts everything that is newer than a pending answer: events, further requests, and the end. */
    let news = 0
    const ask = () => {
      news += 1
      const asked = news
      cinemaApi.channel(channelId).then(
        ({ salon }) => asked === news && setKnown({ channelId, salon }),
        // The shown state stays; the next event or session corrects it.
        () => {},
      )
    }
    const stop = onEvents({
      READY: ask,
      CINEMA_CHANNEL_UPDATE(update) {
        if (update.channelId !== channelId) return
        news += 1
        setKnown(update)
      },
    })
    ask()
    return () => {
      news += 1
      stop()
    }
  }, [channelId])
  return known?.channelId === channelId ? known.salon : null
}
