import { MENTION_MARKUP } from '@kelva/contract/markup'
import type { ContentMessage } from '@kelva/contract/staff/content'
import { MentionChip } from '@kelva/ui'
import type { ReactNode } from 'react'
import '../kit/staffLists.css'

const KINDS = { '@': 'user', '@!': 'user', '@&': 'role', '#': 'channel' } as const

/**
 * A text exactly as it was written: reviewers see the content of spoilers and the addresses of links. Only mentions are
 * replaced by names, where these are known.
 */
export function WrittenText({ content, names = {} }: Pick<ContentMessage, 'content' | 'names'>) {
  // Between two texts, the split leaves the mark and the identifier of a mention.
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
