import type { PrivateCall, Snowflake } from '@kelva/contract/records'
import { Avatar, Button, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { acceptCall, declineCall } from '../../../core/people/calls'
import { usePerson } from '../../../core/people/usePerson'
import { type GatewayState, useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { callTargetName, isHeardHere } from '../../../core/voice/callTarget'
import { callHasVideo } from '../../../core/voice/people'
import { useIncomingCall } from './useIncomingCall'
import { useRinging } from './useRinging'
import './incomingCall.css'

function mayRing({ me, presences, settings }: GatewayState): boolean {
  const isBusy = me !== null && (me.status === 'dnd' || presences[me.id]?.status === 'dnd')
  return !isBusy || settings?.notifications.dndAllowCalls !== false
}

/** Shows an incoming call on every page. */
export function IncomingCallCard() {
  const { t } = useI18nNamespace('voice')
  const { toast } = useToast()
  const navigate = useNavigate()
  const [answeredId, setAnsweredId] = useState<Snowflake | null>(null)
  const [acceptingId, setAcceptingId] = useState<Snowflake | null>(null)
  const call = useIncomingCall(answeredId)
  const isAccepting = call !== null && call.id === acceptingId
  useRinging(useGatewayStore(mayRing) && call !== null && !isAccepting)

  async function accept({ id, channelId }: PrivateCall) {
    setAcceptingId(id)
    const isOn = await acceptCall(channelId, () => {
      setAnsweredId(id)
      if (!isHeardHere(channelId)) navigate(`/messages/${channelId}`)
    })
    setAnsweredId(id)
    if (!isOn) toast({ tone: 'info', title: t('call.ended') })
  }

  function decline({ id, channelId }: PrivateCall) {
    setAnsweredId(id)
    void declineCall(channelId)
  }

  return (
    <>
      {/* There before any call: Firefox does not read an alert that comes with the element around it, and while a
          dialog is open only live regions are read that were there when it opened. While it is empty, it is no alert. */}
      <p aria-live="assertive" aria-atomic className="qv-sr">
        {call && <CallTitle call={call} isWhole />}
      </p>
      {call && (
        <section className="vh-call" aria-label={t('call.incomingLabel')} data-above-layers>
          <CallerLines call={call} />
          <div className="vh-call-actions">
            <Button size="sm" variant="danger" icon="leave-call" disabled={isAccepting} onClick={() => decline(call)}>
              {t('call.decline')}
            </Button>
            <AcceptButton call={call} isAccepting={isAccepting} onAccept={() => void accept(call)} />
          </div>
        </section>
      )}
    </>
  )
}

const useHasVideo = (call: PrivateCall) => useGatewayStore((state) => callHasVideo(call, state.voice[call.channelId]))

function useCaller({ channelId, startedBy }: PrivateCall) {
  const conversation = useGatewayStore((state) => state.privateChannels[channelId])
  const known = useGatewayStore((state) => state.users[startedBy])
  return known ?? conversation?.recipients.find(({ id }) => id === startedBy)
}

function CallTitle({ call, isWhole = false }: { call: PrivateCall; isWhole?: boolean }) {
  const { t } = useI18nNamespace('voice')
  const hasVideo = useHasVideo(call)
  const isGroup = useGatewayStore((state) => state.privateChannels[call.channelId]?.type === 'GROUP_DM')
  const group = useGatewayStore((state) => callTargetName(state, call.channelId))
  const name = useCaller(call)?.displayName ?? ''
  const title = isGroup ? t('call.incomingGroup', { name, group }) : t('call.incoming', { name })
  return isWhole && hasVideo ? `${title} · ${t('call.video')}` : title
}

function CallerLines({ call }: { call: PrivateCall }) {
  const { t } = useI18nNamespace('voice')
  const caller = useCaller(call)
  const person = usePerson(caller)
  const { e2ee } = call
  const kind = useHasVideo(call) ? (e2ee ? 'videoEncrypted' : 'video') : e2ee ? 'e2ee' : 'ringing'
  return (
    <>
      {caller && <Avatar person={person} size={48} pulse decorative />}
      <div className="vh-call-text">
        <strong>
          <CallTitle call={call} />
        </strong>
        <span className="qv-t-caption qv-c-2">{t(`call.${kind}`)}</span>
      </div>
    </>
  )
}

function AcceptButton({
  call,
  isAccepting,
  onAccept,
}: {
  call: PrivateCall
  isAccepting: boolean
  onAccept: () => void
}) {
  const { t } = useI18nNamespace('voice')
  const icon = useHasVideo(call) ? 'camera' : 'phone'
  return (
    <Button size="sm" variant="success" icon={icon} loading={isAccepting} onClick={onAccept}>
      {t('call.accept')}
    </Button>
  )
}
