import { MENTION_MARKUP } from '@kelva/contract/markup'
import type { ContentMessage } from '@kelva/contract/staff/content'
import { MentionChip } from '@kelva/ui'
import type { ReactNode } from 'react'
import '../kit/staffLists.css'

const KINDS = { '@': 'user', '@!': 'user', '@&': 'role', '#': 'channel' } as const

/**
 * What somebody wrote, letter for letter: whoever judges it sees what a spoiler covers and where a link leads. Only what it
 * mentions is called by its name, where that is known.
 */
export function WrittenText({ content, names = {} }: Pick<ContentMessage, 'content' | 'names'>) {
  // Between two texts stand the mark and the identifier of a mention.
  const [first, ...rest] = content.split(MENTION_MARKUP)
  const drawn: ReactNode[] = [first]
  for (let index = 0; index < rest.length; index += 3) {
    const [mark, id, text] = rest.slice(index, index + 3) as [keyof typeof KINDS, string, string]
    const name = names[id]
    drawn.push(
      name ? (
        <MentionChip key={index} kind={KINDS[mark]}>
          {name}
        </MentionChip>
      ) : (
        `<${mark}${id}>`
      ),
      text,
    )
  }
  return <p className="qv-t-sm staff-item-text">{drawn}</p>
}
