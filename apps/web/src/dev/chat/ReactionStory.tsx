/*
 * Shows reaction chips that can be toggled, followed by the button that adds one. The hook holds
 * the list, and its `key` is split off before the spread because React does not accept it as an
 * ordinary spread prop.
 */
import { Reaction } from '@kelva/ui'
import { people } from '../sample/people'
import { sampleReaction, useSampleReactions } from '../sample/reactions'

const REACTIONS = [
  sampleReaction('❤\uFE0F', 12, true, [people.lavo.name, people.nuve.name, people.pirel.name]),
  sampleReaction('🔥', 8, false, [people.ferin.name, people.tiko.name]),
  { ...sampleReaction('👍', 4, false, [people.obel.name]), isNew: true },
]

export function ReactionStory() {
  const reactions = useSampleReactions(REACTIONS)
  return (
    <div className="qv-stage">
      {reactions.items.map(({ key, ...reaction }) => (
        <Reaction key={key} {...reaction} onToggle={() => reactions.toggle(key)} />
      ))}
      <Reaction add onAdd={() => reactions.add('🎉')} />
    </div>
  )
}
