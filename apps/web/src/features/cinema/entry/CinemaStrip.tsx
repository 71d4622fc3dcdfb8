/*
 * Shows a banner for the salon running in a channel, with its name, the number of people watching
 * and a button that leads there. The salon comes from useChannelSalon, and the signed-in user's id
 * decides whether the button offers a return, a first visit or nothing.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button } from '@kelva/ui'
import { useNavigate } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useChannelSalon } from './useChannelSalon'

/** Announces the salon that runs in a conversation or room. */
export function CinemaStrip({ channelId }: { channelId: Snowflake }) {
  const { t } = useI18nNamespace('cinema')
  const navigate = useNavigate()
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const salon = useChannelSalon(channelId)
  if (!salon) return null
  const { id, name, memberIds = [], memberCount, maxMembers } = salon
  const isMember = meId !== null && memberIds.includes(meId)
  // Members already hold a seat, so a full salon, such as 10 of 10, shuts out only the others.
  const isFull = !isMember && memberCount >= maxMembers
  return (
    <Banner
      tone="accent"
      icon="film"
      action={
        <Button size="sm" icon="film" disabled={isFull} onClick={() => void navigate(`/cinema/${id}`)}>
          {t(isMember ? 'entry.back' : isFull ? 'entry.full' : 'entry.join')}
        </Button>
      }
    >
      <strong>{name || t('entry.stripTitle')}</strong>
      {` · ${t('entry.watching', { count: memberCount })}`}
    </Banner>
  )
}
