/*
 * Shows a whole channel with a sample conversation and a composer below it. Two messages carry
 * reactions that can be toggled and added to, each with its own state from the same hook.
 */
import { Composer } from '@kelva/ui'
import { people } from '../sample/people'
import { sampleReaction, useSampleReactions } from '../sample/reactions'
import { SampleChannel } from '../sample/SampleChannel'
import { SampleTalk } from '../sample/SampleTalk'
import { sentToday } from './sentToday'

const { lavo, nuve, pirel, tiko, obel } = people
/**
 * The escape after the sign is a variation selector, which asks for the emoji form instead of the
 * text form.
 */
const TO_ANSWER = [
  sampleReaction('👀', 3, false, [nuve.name, pirel.name, tiko.name]),
  sampleReaction('⚔\uFE0F', 2, true, [lavo.name, pirel.name]),
]
const TO_PICTURE = [sampleReaction('❤\uFE0F', 12, true), sampleReaction('🔥', 8), sampleReaction('👍', 4)]

export function ChatLogStory() {
  return (
    <SampleChannel height={860}>
      <div className="sample-log">
        <SampleTalk sent={sentToday} answer={useReactions(TO_ANSWER, '🔥')} picture={useReactions(TO_PICTURE, '😮')} />
      </div>
      <Composer channel="genel-sohbet" typing={[obel.name]} />
    </SampleChannel>
  )
}

/**
 * Fits the sample reaction state to the props of a message.
 */
function useReactions(initial: Parameters<typeof useSampleReactions>[0], added: string) {
  const { items, toggle, add } = useSampleReactions(initial)
  return {
    reactions: items,
    onToggleReaction: toggle,
    // The add button opens no picker here but adds the fixed emoji given by the caller.
    onAddReaction: () => add(added),
    actions: { onQuickReact: add },
  }
}
