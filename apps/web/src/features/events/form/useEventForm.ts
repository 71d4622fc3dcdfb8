import { EVENT_CHANNEL_TYPES, type EventType } from '@kelva/contract/events'
import type { Channel, Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { channelsInOrder } from '../../../core/communities/communityChannels'
import { eventPath } from '../../../core/events/eventLook'
import { createCommunityEvent, isEventOver, updateCommunityEvent, useEventDetail } from '../../../core/events/events'
import { useEventZone } from '../../../core/events/eventTime'
import type { EventModalRequest } from '../../../core/frame/shellStores'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { stillHere } from '../../../core/routes/stillHere'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useNow } from '../../../core/texts/format'
import { useDraft } from '../../../shell/parts/draft'
import { useImageUpload } from '../../../shell/parts/useImageUpload'
import { useSubmission } from '../../../shell/parts/useSubmission'
import {
  createRequest,
  draftOf,
  type EventDraft,
  isPlaced,
  newDraft,
  updateRequest,
  usualEnd,
  validateDraft,
} from './eventDraft'

/** Often enough to notice a start that has passed while the user fills in the form. */
const CLOCK_MS = 10_000

/** The channels in which an event of the type can take place, as far as the user can see them. */
function useChannelOptions(communityId: Snowflake, type: EventType): Channel[] {
  const channels = useGatewayStore((state) => state.channels)
  const community = useGatewayStore((state) => state.communities[communityId])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rules read both from the store.
  return useMemo(() => {
    const state = useGatewayStore.getState()
    return channelsInOrder(state, communityId)
      .filter((channel) => EVENT_CHANNEL_TYPES[type].includes(channel.type))
      .filter((channel) => selectHasChannelPermission(state, channel.id, 'VIEW_CHANNEL'))
      .sort((a, b) => a.position - b.position)
  }, [channels, community, communityId, type])
}

export type EventForm = ReturnType<typeof useEventForm>

/** The state and the actions of an event form; its steps render them. */
export function useEventForm(request: EventModalRequest, onClose: () => void) {
  const { t } = useTranslation('events')
  const cache = useQueryClient()
  const navigate = useNavigate()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const now = useNow(CLOCK_MS)
  const ownZone = useEventZone()
  // The fields were filled in for this time zone, even if another device changes it meanwhile.
  const [zone] = useState(ownZone)

  const asked = request.kind === 'edit' ? request.event : null
  // The event may change while it is edited: it may begin, and others may edit it too.
  const event = useEventDetail(asked?.id).data ?? asked
  const communityId = request.kind === 'edit' ? request.event.communityId : request.communityId
  const [blank] = useState(() => newDraft(request.kind === 'create' ? request.channelId : undefined, now, zone))
  const base = useMemo(() => (event ? draftOf(event, zone) : blank), [event, blank, zone])
  const { value = base, isOvertaken, update, save: saveDraft } = useDraft<EventDraft>(base)
  const isChosen = (field: keyof EventDraft) => value[field] !== base[field]
  const isLive = event?.status === 'ACTIVE'
  // After the beginning, type, place and start are fixed, whatever the user has changed before.
  const facts = isLive && { type: base.type, channelId: base.channelId, start: base.start }
  const written: EventDraft = { ...value, ...facts }
  if (!event?.endsAt && !isChosen('end')) written.end = usualEnd(written.start, zone)

  const options = useChannelOptions(communityId, written.type)
  // An event keeps its channel, also one that the user cannot see, until the user chooses another type or channel.
  const keepsChannel = isLive || (event !== null && !isChosen('type') && !isChosen('channelId'))
  const isOffered = keepsChannel || options.some(({ id }) => id === written.channelId)
  const draft = isOffered ? written : { ...written, channelId: options[0]?.id ?? '' }

  // An external event begins without an action, so its start is as fixed as that of a live event.
  const hasBegun = isLive || (event !== null && !isChosen('start') && Date.parse(event.startsAt) <= now)
  // The user cannot correct a past event, so it is not checked here; the server's refusal says so.
  const problemsAt = (time: number) => (event && isEventOver(event) ? {} : validateDraft(draft, zone, time, hasBegun))
  const problems = problemsAt(now)

  const [step, setStep] = useState<1 | 2>(event ? 2 : 1)
  const [attempted, setAttempted] = useState(false)
  const submission = useSubmission(errorText)
  const upload = useImageUpload('cover', { failed: errorText }, (change) => {
    if (change.kind === 'set') {
      update({ cover: { id: change.attachmentId, preview: change.preview }, removeCover: false })
    }
  })

  function next() {
    if (isPlaced(problems)) setStep(2)
    else setAttempted(true)
  }

  /** The last chosen cover counts, however long the uploads take. */
  function pickCover(file: File) {
    upload.cancel()
    submission.setError(null)
    if (upload.choose(file)) void upload.send(file)
  }

  function removeCover() {
    upload.cancel()
    update({ cover: null, removeCover: true })
  }

  function save() {
    setAttempted(true)
    const found = Object.keys(problemsAt(Date.now())).length > 0
    if (!isPlaced(problems)) setStep(1)
    if (found || upload.percent !== null) return
    const isHere = stillHere()
    void submission.submit(async () => {
      if (event) {
        await saveDraft(() => updateCommunityEvent(cache, event.id, updateRequest(draft, zone, isLive)))
        toast({ id: 'ev-form', tone: 'success', title: t('form.saved') })
        onClose()
        return
      }
      const created = await createCommunityEvent(cache, communityId, createRequest(draft, zone))
      toast({ id: 'ev-form', tone: 'success', title: t('form.created', { name: created.name }) })
      onClose()
      if (isHere()) navigate(eventPath(created))
    })
  }

  return {
    communityId,
    event,
    draft,
    update,
    options,
    zone,
    isLive,
    /** The errors, after the user has tried to go on. */
    problems: attempted ? problems : {},
    canGoOn: !attempted || isPlaced(problems),
    step,
    next,
    back: () => setStep(1),
    save,
    isSaving: submission.isSending,
    isOvertaken: isOvertaken && !submission.isSending,
    error: submission.error ?? upload.error,
    coverPercent: upload.percent,
    pickCover,
    removeCover,
  }
}
