/*
 * Composes the sample chat: a channel with its log and composer between sidebar and member list,
 * and a profile card handed to the frame as its overlay. The reactions are constants, so nothing
 * typed or pressed here changes the data.
 */
import { Composer, ProfileCard, Topbar } from '@kelva/ui'
import { SAMPLE_COMMUNITIES } from '../sample/communities'
import { doNothing } from '../sample/doNothing'
import { messageHead, SAMPLE_CHANNEL_TOPIC } from '../sample/messages'
import { people } from '../sample/people'
import { SAMPLE_PROFILE } from '../sample/profile'
import { screenReaction } from '../sample/reactions'
import { SampleChannel } from '../sample/SampleChannel'
import { SampleTalk } from '../sample/SampleTalk'
import { ScreenChannelSidebar } from './ScreenChannelSidebar'
import { ScreenFrame, ScreenMembers, ScreenRail } from './ScreenFrame'
import { ScreenPanel } from './ScreenPanel'
import './masterChat.css'

const TO_ANSWER = { reactions: [screenReaction('👀', 3), screenReaction('⚔\uFE0F', 2, true)] }
const TO_PICTURE = {
  reactions: [screenReaction('❤\uFE0F', 12, true), screenReaction('🔥', 8), screenReaction('👍', 4)],
}

/** A text channel, with the profile card of somebody who was pressed. */
export function MasterChatScreen() {
  return (
    <ScreenFrame
      overlay={
        <div className="qv-pop">
          <ScreenProfileCard />
        </div>
      }
    >
      <ScreenRail active={SAMPLE_COMMUNITIES[0]!.id} />
      <ScreenChannelSidebar hoverChannel="medya" />
      <ScreenPanel aria-label="genel-sohbet">
        <Topbar title="genel-sohbet" description={SAMPLE_CHANNEL_TOPIC} inboxDot />
        <SampleChannel>
          <ScreenChatLog />
          <Composer channel="genel-sohbet" typing={[people.obel.name]} />
        </SampleChannel>
      </ScreenPanel>
      <ScreenMembers />
    </ScreenFrame>
  )
}

/**
 * `SampleTalk` asks for the head of each message through `sent`, and this passes on the author's
 * identifier, not the person object.
 */
const ScreenChatLog = () => (
  <SampleTalk
    sent={(author, hour, minute) => messageHead(author.id, hour, minute)}
    answer={TO_ANSWER}
    picture={TO_PICTURE}
  />
)

const ScreenProfileCard = () => <ProfileCard {...SAMPLE_PROFILE} onSendMessage={doNothing} />
