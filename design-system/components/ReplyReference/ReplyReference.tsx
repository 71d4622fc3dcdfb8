/*
 * Draws a single row with the avatar, name and shortened text of the answered message. The row
 * becomes a control only when `onClick` is given; it then also gets a spoken label that combines
 * name and text.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import type { CSSProperties, ReactNode } from 'react'
import { clickableProps } from '../../clickableProps'
import { useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import './ReplyReference.css'

export interface ReplyReferenceProps {
  author: PersonView
  text: ReactNode
  onClick?: () => void
}

/** The line above a reply that names what it answers. */
export function ReplyReference({ author, text, onClick }: ReplyReferenceProps) {
  const uiText = useUiText()
  // An `aria-label` must be a string, so text made of React nodes is spoken as empty and only the
  // name remains in the label.
  const spoken = typeof text === 'string' ? text : ''
  return (
    <div
      className="qv-replyref"
      style={{ '--qv-role': roleColorVar(author.roleColor, 'var(--text-secondary)') } as CSSProperties}
      {...(onClick && {
        ...clickableProps(onClick),
        'aria-label': uiText('chat.reply.jump', { name: author.name, text: spoken }),
      })}
    >
      <Avatar person={author} size={16} decorative />
      <b>{author.name}</b>
      <span className="qv-truncate">{text}</span>
    </div>
  )
}
