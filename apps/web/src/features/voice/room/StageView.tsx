/*
 * Lays out a stage: its topic, the user's own actions, the speakers in a grid and the audience in
 * a list. The voice states are divided by `suppress`, and the parts render from them. Buttons go
 * through a shared `run`, which locks the person concerned, sends the request and reports a
 * failure. Nothing here moves a person between the parts; that happens when the parent passes new
 * `states`. The same hook's `busy` list tells each action button whether to show progress.
 */
import type { Channel, Snowflake, VoiceState } from '@kelva/contract/records'
import { Avatar, Badge, Button, type ButtonProps, IconButton, joinClassNames, Tooltip, useToast } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { type StageAction, stageAction } from './api'
import { RoomGrid, type RoomGridProps } from './RoomGrid'
import { StageTopicDialog } from './StageTopicDialog'
import { stageAudience } from './stageAudience'
import './stage.css'

interface StageViewProps extends Pick<RoomGridProps, 'people' | 'meId' | 'layout' | 'focusKey' | 'onFocusKey'> {
  channel: Channel
  communityId: Snowflake
  /** Everybody in the room, in the order in which they came. */
  states: readonly VoiceState[]
  /** The user is connected to this room. */
  connected: boolean
  /**
   * Adds the topic editor, the invite buttons and the user's own way to become a speaker without
   * asking.
   */
  moderator: boolean
  /** The user may ask to speak. */
  canRequest: boolean
}

/** A room in which some speak and the others listen. */
export function StageView(props: StageViewProps) {
  // What remains in `grid` is the layout and the focus, which go to the speakers' grid untouched.
  const { channel, communityId, states, people, meId, connected, moderator, canRequest, ...grid } = props
  const { t } = useTranslation('voice')
  const { busy, run } = useStageActions(channel.id)
  const [isTopicOpen, setIsTopicOpen] = useState(false)
  const speakersId = useId()
  const audienceId = useId()
  // A suppressed person is a listener. The filter keeps the order of arrival.
  const speakers = states.filter(({ suppress }) => !suppress)
  // Gets all states and makes its own selection. A listener is rendered once `people` has a view
  // for them, since the row cannot be drawn without one.
  const audience = stageAudience(states)
  // False when not connected and undefined when the user has no state here; either way the own
  // actions are left out.
  const own = connected && states.find(({ userId }) => userId === meId)
  const topic = channel.stageTopic

  return (
    <div className="stage">
      <header className="stage-head">
        {states.length > 0 && <Badge tone="live">{t('live')}</Badge>}
        <div className="stage-topic">
          <h2 className={joinClassNames('qv-t-h3', !topic && 'qv-c-3')}>{topic || t('stage.noTopic')}</h2>
          {moderator && (
            <IconButton icon="edit" size="sm" label={t('stage.editTopic')} onClick={() => setIsTopicOpen(true)} />
          )}
        </div>
        {own && (
          <div className="stage-own">
            <OwnActions own={own} moderator={moderator} canRequest={canRequest} busy={busy} run={run} />
          </div>
        )}
      </header>

      <section
        className={joinClassNames('stage-speakers', speakers.length === 0 ? 'is-empty' : grid.focusKey && 'is-focused')}
        aria-labelledby={speakersId}
      >
        <h3 id={speakersId} className="qv-t-micro qv-c-3">
          {t('stage.speakers', { count: speakers.length })}
        </h3>
        {speakers.length > 0 ? (
          <RoomGrid
            {...grid}
            communityId={communityId}
            states={speakers}
            people={people}
            meId={meId}
            stageModerator={moderator}
            fitHeight
          />
        ) : (
          <p className="stage-empty qv-c-3">{t('stage.noSpeakers')}</p>
        )}
      </section>

      <section className="stage-audience" aria-labelledby={audienceId}>
        <h3 id={audienceId} className="qv-t-micro qv-c-3">
          {t('stage.audience', { count: audience.length })}
        </h3>
        {audience.length > 0 ? (
          <ul>
            {audience.map(
              (state) =>
                people[state.userId] && (
                  <Listener
                    key={state.userId}
                    person={people[state.userId]!}
                    me={state.userId === meId}
                    hasHandUp={Boolean(state.requestToSpeakAt)}
                    isBusy={busy.includes(busyKey('invite', state.userId))}
                    onInvite={moderator && state.userId !== meId ? () => void run('invite', state.userId) : undefined}
                  />
                ),
            )}
          </ul>
        ) : (
          <p className="stage-empty qv-c-3">{t('stage.noAudience')}</p>
        )}
      </section>
      {isTopicOpen && <StageTopicDialog channel={channel} onClose={() => setIsTopicOpen(false)} />}
    </div>
  )
}

type RunStageAction = (action: StageAction, userId?: Snowflake) => Promise<void>

/** The keys of the user's own actions contain no person. */
const busyKey = (action: StageAction, userId: Snowflake = '') => `${action} ${userId}`

/** Runs one action at a time for each person, and reports failures. Several raised hands can be approved quickly. */
function useStageActions(channelId: Snowflake): { busy: readonly string[]; run: RunStageAction } {
  const { t } = useTranslation('voice')
  const { toast } = useToast()
  const errorText = useApiErrorText()
  // Holds keys of action and person, while the lock below holds persons alone. So one button shows
  // progress, but the person's other actions are blocked too.
  const [busy, setBusy] = useState<readonly string[]>([])
  // React's state changes only with the next rendering, which is too late for a double click.
  const running = useRef(new Set<Snowflake | undefined>())

  // A double click on the invitation of user 7 sends one request: the first call adds 7 and the
  // second returns at once. An invitation for user 8 still runs alongside. The user's own actions
  // pass no id and share the entry `undefined`, so raising and lowering a hand cannot overlap.
  const run: RunStageAction = async (action, userId) => {
    if (running.current.has(userId)) return
    const key = busyKey(action, userId)
    running.current.add(userId)
    // Updated from the previous list, because several runs can overlap and the `busy` of this
    // closure may be out of date.
    setBusy((others) => [...others, key])
    try {
      await stageAction(action, channelId, userId)
    } catch (error) {
      // The error ends here, so callers can ignore the promise.
      toast({ id: 'voice-stage', tone: 'error', title: t('stage.failed'), sub: errorText(error) })
    } finally {
      // Runs after failures as well; without it the person would stay locked until the view is
      // mounted again. Removing just this key leaves the progress of other runs alone.
      running.current.delete(userId)
      setBusy((all) => all.filter((other) => other !== key))
    }
  }
  return { busy, run }
}

interface OwnActionsProps extends Pick<StageViewProps, 'moderator' | 'canRequest'> {
  own: VoiceState
  busy: readonly string[]
  run: RunStageAction
}

function OwnActions({ own, moderator, canRequest, busy, run }: OwnActionsProps) {
  const { t } = useTranslation('voice')
  // Neither call names a person. `busyKey` uses its default both here and when `run` hands it
  // undefined, so the keys match and the button shows its progress.
  const button = (action: StageAction, label: string, look: Pick<ButtonProps, 'icon' | 'variant'>) => (
    <Button size="sm" {...look} loading={busy.includes(busyKey(action))} onClick={() => void run(action)}>
      {label}
    </Button>
  )
  // A speaker has this single action; all that follows is for listeners.
  if (!own.suppress) return button('stepDown', t('stage.stepDown'), { variant: 'secondary', icon: 'members' })
  // A raised hand is checked before `canRequest`, so it can still be lowered after the right to
  // ask is gone. The last case is `aria-disabled` rather than disabled: the button keeps its focus
  // and can show the tooltip with the reason, and it has no click handler.
  return (
    <>
      {moderator && button('becomeSpeaker', t('stage.becomeSpeaker'), { variant: 'secondary', icon: 'mic' })}
      {own.requestToSpeakAt ? (
        button('lower', t('stage.lowerHand'), { variant: 'secondary' })
      ) : canRequest ? (
        button('raise', t('stage.raiseHand'), { variant: 'accent-soft', icon: 'mic' })
      ) : (
        <Tooltip content={t('stage.noRequest')}>
          <Button size="sm" variant="accent-soft" icon="mic" aria-disabled>
            {t('stage.raiseHand')}
          </Button>
        </Tooltip>
      )}
    </>
  )
}

interface ListenerProps {
  person: PersonView
  me: boolean
  /**
   * Changes the look and the wording of the button; approving and inviting are the same action.
   */
  hasHandUp: boolean
  isBusy: boolean
  /** Makes the listener a speaker; absent without the right to. */
  onInvite?: () => void
}

/**
 * Draws one row without any state of its own. The button depends solely on `onInvite`, which the
 * stage omits for the user's own row and for people who are not moderators.
 */
function Listener({ person, me, hasHandUp, isBusy, onInvite }: ListenerProps) {
  const { t } = useTranslation('voice')
  return (
    <li className={joinClassNames('stage-listener', hasHandUp && 'has-hand-up')}>
      <Avatar person={person} size={40} decorative />
      <span className="qv-t-label qv-truncate">{me ? t('room.you', { name: person.name }) : person.name}</span>
      {hasHandUp && (
        <span role="img" aria-label={t('stage.handRaised')} title={t('stage.handRaised')}>
          ✋
        </span>
      )}
      {onInvite && (
        <Button size="sm" variant={hasHandUp ? 'success' : 'ghost'} loading={isBusy} onClick={onInvite}>
          {t(hasHandUp ? 'stage.approve' : 'stage.invite')}
        </Button>
      )}
    </li>
  )
}
