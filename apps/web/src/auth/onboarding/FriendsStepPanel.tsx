/*
 * Lets the person send friend requests by typing a username or from rows of suggested or found
 * people. Both ways go through one request function, which notes each request that got through, so
 * the matching row changes its button into a state text. A request from a row that fails is shown
 * in the form's result area, because rows have no place for errors. The search text decides which
 * list is on screen: suggestions while there is no search, results otherwise.
 */
import { Avatar, Button, EmptyState, Input } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useOneAtATime } from '../../core/hooks/useOneAtATime'
import { type FriendRequestResult, hasReachedFriend, requestFriendship } from '../../core/people/friendRequests'
import { toPersonView } from '../../core/people/relationships'
import { FriendRequestForm } from '../../shell/parts/FriendRequestForm'
import type { PeopleSuggestion } from './api'
import { usePeopleSearch, useSuggestions } from './usePeople'

/**
 * Outcomes of the requests sent from this panel, by username. It starts empty on each mount.
 */
type SentRequests = Readonly<Record<string, FriendRequestResult['outcome']>>

/** Finds people to befriend: by their username, among suggestions, or by a search in the user's communities. */
export function FriendsStepPanel() {
  const { t } = useTranslation(['social', 'onboarding'])
  const [result, setResult] = useState<FriendRequestResult>()
  const [sentTo, setSentTo] = useState<SentRequests>({})
  const [query, setQuery] = useState('')
  const suggestions = useSuggestions()
  // Null means that no search is under way, so suggestions or a hint are shown. An empty array
  // means a search that found nobody and leads to the empty state.
  const results = usePeopleSearch(query)

  // Hands the answer back in each case, so that the caller can show a failure.
  async function request(username: string): Promise<FriendRequestResult> {
    const answer = await requestFriendship(username)
    // The updater form keeps the entries of other requests that finished while this one was
    // waiting. The key has to equal the username in the row, since the rows look themselves up by
    // it.
    if (hasReachedFriend(answer)) setSentTo((sent) => ({ ...sent, [answer.name]: answer.outcome }))
    return answer
  }

  // Used for both suggestions and search results, so a person asked in one list is also marked in
  // the other.
  const list = (people: PeopleSuggestion[]) => (
    <ul className="onb-people">
      {people.map((person) => (
        <PersonRow
          key={person.user.id}
          person={person}
          sent={sentTo[person.user.username]}
          onAdd={async () => {
            const answer = await request(person.user.username)
            // Only failures go to the form. A success already shows in the row, through sentTo.
            if (!hasReachedFriend(answer)) setResult(answer)
          }}
        />
      ))}
    </ul>
  )

  return (
    <div className="onb-friends">
      <FriendRequestForm
        placeholder={t('onboarding:friends.placeholder')}
        submitLabel={t('onboarding:friends.send')}
        result={result}
        onResult={setResult}
        request={request}
      />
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

interface PersonRowProps {
  person: PeopleSuggestion
  /**
   * Undefined until a request from this panel has got through. The row then reads as friends for
   * 'accepted' and as a sent request for any other outcome.
   */
  sent?: FriendRequestResult['outcome']
  /**
   * Returns the promise of the request, which the row hands to run so that its button can show the
   * wait.
   */
  onAdd: () => Promise<void>
}

function PersonRow({ person, sent, onAdd }: PersonRowProps) {
  const { t } = useTranslation('social')
  const { isBusy, run } = useOneAtATime()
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
        <Button size="sm" variant="secondary" icon="friends" loading={isBusy} onClick={() => run(onAdd)}>
          {t('card.addFriend')}
        </Button>
      )}
    </li>
  )
}
