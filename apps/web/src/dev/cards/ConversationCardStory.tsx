import { ConversationCard } from '@kelva/ui'
import { Columns } from '../Columns'
import { sampleCommunity } from '../sample/communities'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'

const { nuve, tiko, ferin, suvo } = people

export function ConversationCardStory() {
  return (
    <Columns count={2} least={280}>
      <ConversationCard
        person={nuve}
        text="Ben de varım! Bu sefer ciddi bir ekip kuralım. 💪"
        time="21:22"
        unread={2}
        onOpen={doNothing}
      />
      <ConversationCard
        community={sampleCommunity('yazilim-kulubu')}
        name="Yazılım Kulübü"
        channel="typescript"
        text={`${suvo.name}: Server components ile ilgili yazıyı okudunuz mu?`}
        time="Dün"
        onOpen={doNothing}
      />
      <ConversationCard
        group={[tiko, ferin]}
        name="Haftasonu Ekibi"
        text={`${tiko.name}: Cumartesi 20:00 herkese uyar mı?`}
        time="20:41"
        onOpen={doNothing}
      />
    </Columns>
  )
}
