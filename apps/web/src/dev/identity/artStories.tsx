/*
 * Three stories that lay out the kit's generated art: portraits, community emblems and scenes.
 * They loop over the kit's own PORTRAITS, EMBLEMS and SCENE_KINDS, so a new piece of art turns up
 * here without a change. None of them keeps state.
 */
import { CommunityIcon, EMBLEMS, Emblem, PORTRAITS, Portrait, SCENE_KINDS, Scene } from '@kelva/ui'
import { Columns } from '../Columns'
import { sampleCommunity } from '../sample/communities'
import { stageLabel } from '../sample/stageLabel'
import './art.css'

/**
 * A portrait is asked for by its id, which also serves as the tooltip. The wrapper does the round
 * clipping: without its hidden overflow the corners would show.
 */
export function PortraitStory() {
  return (
    <div className="qv-stage">
      {Object.keys(PORTRAITS).map((id) => (
        <span key={id} title={id} style={{ overflow: 'hidden', borderRadius: '50%' }}>
          <Portrait person={id} size={56} />
        </span>
      ))}
    </div>
  )
}

/**
 * Emblems and community icons share this size and the radius below, so both rows look alike.
 */
const ICON_SIZE = 52
const ICON_RADIUS = 15

/**
 * With just an id and a name there is no picture to show, which leads to the initials that the
 * label above the row speaks of.
 */
const WITHOUT_ART = [
  { id: 'c-2231', name: 'Kitap Kulübü' },
  { id: 'c-7781', name: 'Retro Oyunlar' },
  { id: 'c-0412', name: 'Bisiklet' },
]

/**
 * The upper row puts the id under its emblem. The lower row starts with a sample community for
 * comparison, followed by the ones without art.
 */
export function EmblemStory() {
  return (
    <div className="qv-stage col">
      <div className="emblem-row">
        {Object.keys(EMBLEMS).map((id) => (
          <div key={id} className="emblem-cell">
            <Emblem id={id} size={ICON_SIZE} radius={ICON_RADIUS} />
            <span className="qv-t-caption qv-c-3">{id}</span>
          </div>
        ))}
      </div>
      {stageLabel(
        <>
          <span lang="en">CommunityIcon</span> — yükleme yoksa baş harfler
        </>,
      )}
      <div className="emblem-row">
        <CommunityIcon community={sampleCommunity('pixel-world')} size={ICON_SIZE} radius={ICON_RADIUS} />
        {WITHOUT_ART.map((community) => (
          <CommunityIcon
            key={community.id}
            community={community}
            size={ICON_SIZE}
            radius={ICON_RADIUS}
            label={community.name}
          />
        ))}
      </div>
    </div>
  )
}

export function SceneStory() {
  return (
    <Columns count={5} least={140} gap={10}>
      {SCENE_KINDS.map((kind) => (
        <div key={kind}>
          <div className="scene-box">
            <Scene kind={kind} />
          </div>
          <span className="qv-t-caption qv-c-3">{kind}</span>
        </div>
      ))}
    </Columns>
  )
}
