import { ActiveNowCard } from '@kelva/ui'
import { Columns } from '../Columns'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'

const scene = (art: string) => ({ src: null, art })

export function ActiveNowCardStory() {
  return (
    <Columns count={3} least={260}>
      <ActiveNowCard
        person={people.pirel}
        kind="voice"
        title="Oyun Odası’nda"
        where="Pixel World · 3 kişi"
        others={[people.nuve, people.tiko]}
        cover={scene('dusk')}
        onAction={doNothing}
      />
      <ActiveNowCard
        person={people.dagen}
        kind="stream"
        title="Minecraft yayınında"
        where="Gece Ekibi · 14 izleyici"
        cover={scene('forest')}
        cta="İzle"
        onAction={doNothing}
      />
      <ActiveNowCard
        person={people.obel}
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
