/*
 * Picks a sentence by the number of names and sets the first two into it in bold, inside a polite
 * live region that stays mounted while empty so that later changes can be announced.
 */
import { renderTemplate } from '../../kitFormat'
import { useUiText } from '../../locale'
import './TypingIndicator.css'

const NO_NAMES: readonly string[] = []

/** Says who is typing. The line stays in place when nobody is, so that nothing jumps. */
export function TypingIndicator({ names = NO_NAMES }: { names?: readonly string[] }) {
  const text = useUiText()
  const [a, b] = names
  // No names also gives `many`, which does no harm because nothing is drawn then.
  const key = names.length === 1 ? 'one' : names.length === 2 ? 'two' : 'many'
  return (
    <div className="qv-typing" aria-live="polite">
      {names.length > 0 && (
        <>
          <span className="qv-typing-dots" aria-hidden="true">
            <i />
            <i />
            <i />
          </span>
          <span className="qv-truncate">
            {renderTemplate(text(`chat.typing.${key}`), { a: <b key="a">{a}</b>, b: <b key="b">{b}</b> })}
          </span>
        </>
      )}
    </div>
  )
}
