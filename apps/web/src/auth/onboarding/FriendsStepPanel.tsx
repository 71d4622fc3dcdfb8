import { Avatar, Button, EmptyState, Input, joinClassNames } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../core/account/session'
import {
  type FriendRequestOutcome,
  friendRequestOutcome,
  parseUsernameInput,
  sendFriendRequest,
  toPersonView,
} from '../../core/people/relationships'
import type { PeopleSuggestion } from './api'
import { usePeopleSearch, useSuggestions } from './usePeople'

/** A username and the sign before it. */
const USERNAME_FIELD_LENGTH = 33

interface Outcome {
  outcome: FriendRequestOutcome | 'self'
  name: string
}

type SentRequests = Readonly<Record<string, 'sent' | 'accepted'>>

const isSuccess = (outcome: Outcome['outcome']): outcome is 'sent' | 'accepted' =>
  outcome === 'sent' || outcome === 'accepted'

/** Finds people to befriend: by their username, among suggestions, or by a search in the user's communities. */
export function FriendsStepPanel() {
  const { t } = useTranslation('social')
  const [outcome, setOutcome] = useState<Outcome>()
  const [sentTo, setSentTo] = useState<SentRequests>({})
  const [query, setQuery] = useState('')
  const suggestions = useSuggestions()
  const results = usePeopleSearch(query)

  async function request(name: string): Promise<Outcome> {
    try {
      const { type, user } = await sendFriendRequest(name)
      const result = type === 'FRIEND' ? 'accepted' : 'sent'
      setSentTo((sent) => ({ ...sent, [user.username]: result }))
      return { outcome: result, name }
    } catch (failure) {
      return { outcome: friendRequestOutcome(failure), name }
    }
  }

  const list = (people: PeopleSuggestion[]) => (
    <ul className="onb-people">
      {people.map((person) => (
        <PersonRow
          key={person.user.id}
          person={person}
          sent={sentTo[person.user.username]}
          onAdd={async () => {
            const result = await request(person.user.username)
            if (!isSuccess(result.outcome)) setOutcome(result)
          }}
        />
      ))}
    </ul>
  )

  return (
    <div className="onb-friends">
      <AddByUsername outcome={outcome} onOutcome={setOutcome} request={request} />
      <h2 className="onb-subtitle">{t('onboarding.suggestTitle')}</h2>
      <Input
        icon="search"
        type="search"
        placeholder={t('onboarding.searchPlaceholder')}
        aria-label={t('onboarding.searchPlaceholder')}
        value={query}
        onChange={(event) => setQuery(event.target.value)}
      />
      {results === null ? (
        suggestions?.length ? (
          <>
            <p className="onb-caption">{t('onboarding.suggestionsLabel')}</p>
            {list(suggestions)}
          </>
        ) : (
          <p className="onb-note">{t('onboarding.searchHint')}</p>
        )
      ) : results.length > 0 ? (
        list(results)
      ) : (
        <EmptyState
          kind="no-search-results"
          size={96}
          headingLevel={3}
          title={t('onboarding.noPeople')}
          description={t('onboarding.noPeopleBody')}
        />
      )}
    </div>
  )
}

interface AddByUsernameProps {
  outcome?: Outcome
  onOutcome: (outcome: Outcome | undefined) => void
  request: (name: string) => Promise<Outcome>
}

function AddByUsername({ outcome, onOutcome, request }: AddByUsernameProps) {
  const { t } = useTranslation(['social', 'onboarding'])
  const [input, setInput] = useState('')
  const [sending, setSending] = useState(false)
  const tone = outcome && (isSuccess(outcome.outcome) ? 'is-ok' : 'is-error')

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (sending) return
    const name = parseUsernameInput(input)
    if (!name) return onOutcome({ outcome: 'invalid', name: input })
    if (name === useSessionStore.getState().me?.username.toLowerCase()) return onOutcome({ outcome: 'self', name })
    setSending(true)
    const result = await request(name)
    onOutcome(result)
    if (isSuccess(result.outcome)) setInput('')
    setSending(false)
  }

  return (
    <form className={joinClassNames('friends-add-form', tone)} onSubmit={submit}>
      <Input
        label={t('add.label')}
        placeholder={t('onboarding:friends.placeholder')}
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
        maxLength={USERNAME_FIELD_LENGTH}
        value={input}
        onChange={(event) => {
          setInput(event.target.value)
          onOutcome(undefined)
        }}
        trailing={
          <Button type="submit" size="sm" loading={sending} disabled={input.trim() === ''}>
            {t('onboarding:friends.send')}
          </Button>
        }
      />
      {outcome && (
        <p className={joinClassNames('friends-add-msg', tone)} role={tone === 'is-ok' ? 'status' : 'alert'}>
          {t(`add.outcome.${outcome.outcome}`, { name: outcome.name })}
        </p>
      )}
    </form>
  )
}

interface PersonRowProps {
  person: PeopleSuggestion
  sent?: 'sent' | 'accepted'
  onAdd: () => Promise<void>
}

function PersonRow({ person, sent, onAdd }: PersonRowProps) {
  const { t } = useTranslation('social')
  const [adding, setAdding] = useState(false)
  const { user, friend, mutualCommunityIds, mutualFriendCount } = person
  const details = [
    `@${user.username}`,
    mutualCommunityIds.length > 0 && t('dm.mutualCommunities', { count: mutualCommunityIds.length }),
    mutualFriendCount > 0 && t('onboarding.mutualFriends', { count: mutualFriendCount }),
  ]
  return (
    <li className="onb-person">
      <Avatar person={toPersonView(user, null)} size={36} decorative />
      <div className="onb-person-text">
        <div className="qv-t-label qv-truncate">{user.displayName}</div>
        <div className="qv-t-caption qv-c-3 qv-truncate">{details.filter(Boolean).join(' · ')}</div>
      </div>
      {friend || sent === 'accepted' ? (
        <span className="onb-person-state">{t('profile.friends')}</span>
      ) : sent ? (
        <span className="onb-person-state">{t('card.requestSent')}</span>
      ) : (
        <Button
          size="sm"
          variant="secondary"
          icon="friends"
          loading={adding}
          onClick={async () => {
            setAdding(true)
            await onAdd()
            setAdding(false)
          }}
        >
          {t('card.addFriend')}
        </Button>
      )}
    </li>
  )
}
