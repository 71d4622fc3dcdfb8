/*
 * Shows a code block coloured by hand. Braces and line breaks are string expressions, as JSX would
 * read the former and collapse the latter.
 */
import { CodeBlock } from '@kelva/ui'

export function CodeBlockStory() {
  return (
    <div className="qv-stage">
      <CodeBlock lang="ts">
        <span className="k">async function</span> <span className="f">joinRoom</span>(room: Room) {'{ '}
        <span className="c">{'// odaya katıl'}</span>
        {'\n  '}
        <span className="k">await</span> room.<span className="f">connect</span>(<span className="s">'Oyun Odası'</span>
        ){'\n}'}
      </CodeBlock>
    </div>
  )
}
