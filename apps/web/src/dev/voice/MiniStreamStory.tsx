/*
 * A gallery story that drives a MiniStream from local state: whether it floats, its corner, its
 * width and its mute state are held here and change through the component's callbacks. The button
 * below toggles floating, while closing the stream sets it to false. The caption with the corner
 * appears just while the stream floats.
 */
import { Button, MiniStream, type PipCorner } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { SAMPLE_STREAM } from '../sample/stream'

export function MiniStreamStory() {
  const [floating, setFloating] = useState(false)
  const [corner, setCorner] = useState<PipCorner>('bottom-right')
  const [width, setWidth] = useState(320)
  const [muted, setMuted] = useState(false)
  return (
    <div className="qv-stage col">
      <MiniStream
        {...SAMPLE_STREAM}
        scene="peaks"
        floating={floating}
        position={corner}
        onPositionChange={setCorner}
        width={width}
        onWidthChange={setWidth}
        muted={muted}
        onToggleMute={() => setMuted(!muted)}
        onReturn={doNothing}
        onClose={() => setFloating(false)}
      />
      <Button size="sm" variant="secondary" icon="popout" onClick={() => setFloating(!floating)}>
        {floating ? 'Yerine sabitle' : 'Ekranda serbest bırak'}
      </Button>
      {floating && <div className="qv-t-caption qv-c-3">Köşe: {corner}</div>}
    </div>
  )
}
