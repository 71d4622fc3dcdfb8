import { ActiveNowCard } from '@kelva/ui'
import { Columns } from '../Columns'
import { doNothing } from '../sample/doNothing'
import { PERSON, samplePeople, samplePerson } from '../sample/people'

const scene = (art: string) => ({ src: null, art })

export function ActiveNowCardStory() {
  return (
    <Columns count={3} least={260}>
      <ActiveNowCard
        person={samplePerson(PERSON.pirel)}
        kind="voice"
        title="Oyun Odası’nda"
        where="Pixel World · 3 kişi"
        others={samplePeople([PERSON.nuve, PERSON.tiko])}
        cover={scene('dusk')}
        onAction={doNothing}
      />
      <ActiveNowCard
        person={samplePerson(PERSON.dagen)}
        kind="stream"
        title="Minecraft yayınında"
        where="Gece Ekibi · 14 izleyici"
        cover={scene('forest')}
        cta="İzle"
        onAction={doNothing}
      />
      <ActiveNowCard
        person={samplePerson(PERSON.obel)}
        kind="playing"
        title="Counter-Strike 2 oynuyor"
        where="Rekabetçi · 38 dk"
        cover={scene('city')}
        cta="Mesaj"
        onAction={doNothing}
      />
    </Columns>
  )
}
