/*
 * Shows the composer in use and locked, followed by both forms of the jump to the present. The
 * live one combines a reply, suggestions and slow mode; its text is shared with the suggestions
 * hook, which can read and replace it.
 */
import { Composer, JumpToPresent } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'
import { stageLabel } from '../sample/stageLabel'
import { useSuggestions } from './useSuggestions'

const SLOW_MODE_MS = 10_000
/** Room for the suggestions, which cover what is above a composer. */
const LIST_PX = 230

/**
 * The locked composers get no text or handlers, only the reason for the lock.
 */
export function ComposerStatesStory() {
  return (
    <div className="qv-stage col stretch">
      {stageLabel('Yanıt · @ ve / otomatik tamamlama · yavaş mod geri sayımı')}
      <LiveComposer />
      {stageLabel('Kilitli durumlar')}
      <Composer channel="duyurular" lock={{ kind: 'no-permission' }} />
      <Composer channel="genel-sohbet" lock={{ kind: 'timeout', left: '12 dk' }} />
      {stageLabel('Şimdiye atla')}
      <div>
        <JumpToPresent onJump={doNothing} />
      </div>
      {/* The banner breaks its line by the width of the conversation around it. */}
      <div style={{ maxWidth: 560, containerType: 'inline-size' }}>
        <JumpToPresent variant="banner" count={12} since="21:20’den beri" onJump={doNothing} onMarkRead={doNothing} />
      </div>
    </div>
  )
}

function LiveComposer() {
  const [text, setText] = useState('')
  const [ping, setPing] = useState(true)
  const [replying, setReplying] = useState(true)
  // Holds the moment when the wait ends, not the time left, so nothing here has to count down;
  // null means no wait.
  const [slowmodeEndsAt, setSlowmodeEndsAt] = useState<number | null>(null)
  const [sent, setSent] = useState<readonly string[]>([])
  const suggestions = useSuggestions(text, setText)
  const stopReplying = () => setReplying(false)

  // Sending ends the reply, empties the field and starts a wait of 10 seconds from now. A message
  // sent at 12:00:00 puts the end at 12:00:10.
  function send(message: string) {
    setSent((texts) => [...texts, message])
    setText('')
    stopReplying()
    setSlowmodeEndsAt(Date.now() + SLOW_MODE_MS)
  }

  // Adds 230 px above only while there is a list, which would otherwise cover the label over this
  // composer.
  return (
    <div style={{ paddingTop: suggestions.list ? LIST_PX : 0 }}>
      <div className="qv-t-caption qv-c-3" aria-live="polite">
        {sent.length > 0 && `Gönderildi: ${sent.at(-1)}`}
      </div>
      <Composer
        channel="genel-sohbet"
        value={text}
        onValueChange={setText}
        onSubmit={send}
        slowmodeEndsAt={slowmodeEndsAt}
        reply={replying ? { author: people.pirel, ping, onPingChange: setPing, onCancel: stopReplying } : null}
        onCancel={stopReplying}
        typing={[people.obel.name, people.ferin.name]}
        above={suggestions.list}
        onKeyDown={suggestions.onKeyDown}
        inputProps={suggestions.inputProps}
      />
    </div>
  )
}
