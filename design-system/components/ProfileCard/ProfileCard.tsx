import type { ReactNode } from 'react'
import { joinClassNames } from '../../joinClassNames'
import type { ImageRef, PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Chip } from '../Chip/Chip'
import { Cover } from '../Cover/Cover'
import './ProfileCard.css'

const BANNER_SEED = 3

export interface ProfileCardProps {
  person: PersonView
  banner?: ImageRef | null
  pronouns?: string | null
  bio?: ReactNode
  tags?: readonly string[]
  className?: string
}

/** The compact picture of a person. A `--profile-accent` around it colours its banner and the ring of its avatar. */
export function ProfileCard({ person, banner, pronouns, bio, tags = [], className }: ProfileCardProps) {
  return (
    <article className={joinClassNames('qv-pcard', className)}>
      <div className="qv-pcard-banner">
        <Cover image={banner} seed={BANNER_SEED} />
      </div>
      <Avatar person={person} size={84} status={person.status} decorative className="qv-pcard-avatar" />
      <div className="qv-pcard-body">
        <div>
          <div className="qv-t-h2 qv-pcard-name">{person.name}</div>
          {(person.handle || pronouns) && (
            <div className="qv-t-sm qv-c-2">
              {[person.handle && `@${person.handle}`, pronouns].filter(Boolean).join(' · ')}
            </div>
          )}
        </div>
        {bio && <p className="qv-pcard-bio">{bio}</p>}
        {tags.length > 0 && (
          <div className="qv-pcard-tags">
            {tags.map((tag) => (
              <Chip key={tag} tag>
                {tag}
              </Chip>
            ))}
          </div>
        )}
      </div>
    </article>
  )
}
