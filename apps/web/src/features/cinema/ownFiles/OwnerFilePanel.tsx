import { CINEMA_LIMITS, type Salon } from '@kelva/contract/cinema'
import { Button, Icon } from '@kelva/ui'
import { isPhoneApp } from '../../../core/host/config'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useSalonStore } from '../salonStore'
import '../panels.css'
import './ownFiles.css'

/** Whether the owner may show the film on the screen instead. */
const canTurnToScreen = ({ type }: Salon, memberCount: number) =>
  !isPhoneApp && type !== 'community' && memberCount <= CINEMA_LIMITS.privateSourceMaxMembers

/** For the owner: who still lacks the film, and the offer to share the screen instead. */
export function OwnerFilePanel() {
  const { t } = useI18nNamespace('cinema')
  const salon = useSalonStore((state) => state.salon)
  const members = useSalonStore((state) => state.members)
  const meId = useSalonStore((state) => state.me.id)
  const noCopy = useSalonStore((state) => state.noCopy)
  const askSwitch = useSalonStore((state) => state.askSwitch)
  if (!salon) return null
  const others = members.filter(({ user }) => user.id !== meId)
  const names = others.filter(({ user }) => noCopy.includes(user.id)).map(({ user }) => user.displayName)
  const waiting = others.filter(({ readyState }) => readyState === 'waiting' || readyState === 'loading').length
  const isOffered = canTurnToScreen(salon, members.length)
  const whoLacksIt =
    names.length > 0
      ? t('same.ownerNoCopy', { count: names.length, names: names.join(', ') })
      : waiting > 0 && t('same.ownerWaiting', { count: waiting })
  return (
    <div role="group" aria-label={t('same.ownerLabel')} className="cin-same cin-same--owner">
      <Icon name="info" size={20} />
      <div className="cin-same-text">
        <p className="cin-note">{t('same.ownerHint')}</p>
        <p role="status" className="cin-same-what">
          {whoLacksIt}
        </p>
        <p className="cin-note">
          {t(isPhoneApp ? 'screen.appSoon' : isOffered ? 'same.toScreenHint' : 'same.toScreenSteps')}
        </p>
      </div>
      {isOffered && (
        <Button
          size="sm"
          icon="screen-share"
          variant={names.length > 0 ? 'primary' : 'secondary'}
          onClick={() => askSwitch(true)}
        >
          {t('same.toScreen')}
        </Button>
      )}
    </div>
  )
}
