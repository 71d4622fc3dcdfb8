/*
 * Lets the user pick friends, and then either opens a conversation with them or adds them to an
 * existing group. The friends and the group come live from the gateway store, while the picked ids
 * are kept in local state; each render works out from both who still counts as selected and how
 * many seats are left. Confirming runs one of two requests through a shared action, which blocks
 * closing and cancelling while it is busy, and closes the picker when it is done.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake, User } from '@kelva/contract/records'
import { Avatar, Button, Chip, EmptyState, Input, Modal, NearRows } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useNavigate } from 'react-router'
import type { GroupDmPickerMode } from '../../core/frame/shellStores'
import {
  addGroupRecipient,
  createDmChannel,
  freshUser,
  GROUP_DM_SEATS,
  groupDmCandidates,
  openDm,
  useSocialErrorText,
} from '../../core/people/conversations'
import { useRelatedPeople } from '../../core/people/useRelatedPeople'
import { type GatewayState, useGatewayStore } from '../../core/realtime/store'
import { selectPersonView } from '../../core/realtime/views'
import { hasPage } from '../../core/routes/pages'
import { compareNames } from '../../core/texts/compareNames'
import { useI18nNamespace } from '../../core/texts/i18n'
import { matchesPersonQuery } from '../../core/texts/text'
import { useAction } from '../../shell/parts/useAction'
import { CheckRow } from './CheckRow'
import './social.css'
import { stillHere } from '../../core/routes/stillHere'

interface GroupDmPickerProps {
  mode: GroupDmPickerMode
  onClose: () => void
}

/** The number of rows until it is known which of them are near the window. */
const OPENING_ROWS = 16

/**
 * Presences are returned but are no dependency of the memo, so that a friend going online doesn't
 * sort the list again. The sort works in place, but on the new array from filter and map, which
 * leaves the store's data untouched.
 */
function useFriends() {
  const { relationships, users, presences } = useRelatedPeople()
  const friends = useMemo(
    () =>
      Object.values(relationships)
        .filter(({ type }) => type === 'FRIEND')
        .map(({ user }) => freshUser(users, user))
        .sort((a, b) => compareNames(a.displayName, b.displayName)),
    [relationships, users],
  )
  return { friends, presences }
}

/** Chooses friends for a new conversation, or for a free seat in a group. */
export function GroupDmPicker({ mode, onClose }: GroupDmPickerProps) {
  const { t } = useI18nNamespace('social')
  const { isBusy, run } = useAction(useSocialErrorText())
  const navigate = useNavigate()
  const [search, setSearch] = useState('')
  // The preselection counts only at the first render. SocialHost gives the picker a key made from
  // the mode, so another request mounts a new picker and reads it again.
  const [chosen, setChosen] = useState<readonly Snowflake[]>((mode.kind === 'new' && mode.preselect) || [])
  const [name, setName] = useState('')

  const { friends, presences } = useFriends()
  // The selector returns the group's own record, so the picker renders again when its recipients
  // change.
  const group = useGatewayStore((state) => (mode.kind === 'add' ? state.privateChannels[mode.channelId] : undefined))
  // Without a group record, all friends can be chosen and the seats are those of a new group.
  const { candidates, seats } = group
    ? groupDmCandidates(friends, group)
    : { candidates: friends, seats: GROUP_DM_SEATS }
  // Another member may have added them meanwhile.
  const selected = chosen.filter((userId) => !group?.recipients.some(({ id }) => id === userId))
  // Compared with >= because the seats can shrink below the selection: with 2 selected for 2
  // seats, somebody else joining leaves 2 selected for 1 seat.
  const isFull = selected.length >= seats
  // One person gives a direct conversation, two or more give a group. The name field is shown on
  // the same condition.
  const isGroup = mode.kind === 'new' && selected.length > 1

  // Writes back the filtered selection, which also drops ids from the state that have joined the
  // group meanwhile. Removing works even when the seats are full; adding then does nothing.
  function toggle(userId: Snowflake) {
    if (selected.includes(userId)) setChosen(selected.filter((id) => id !== userId))
    else if (!isFull) setChosen([...selected, userId])
  }

  // Relies on confirm having refused an empty selection, since the first id is read without a
  // check. It resolves to undefined, so there is no text to report, unlike with add.
  async function open(): Promise<undefined> {
    // Must be taken before the request, because it is asked afterwards whether the user is still
    // in the same place. If not, the conversation exists but isn't opened.
    const isHere = stillHere()
    const { id } = isGroup ? await createDmChannel(selected, name) : await openDm(selected[0]!)
    if (isHere()) void navigate(`/messages/${id}`)
  }
  // Adds one person after the other and stops at the first failure. With three selected and a
  // failure at the second, one person is in the group and two stay selected.
  async function add(channelId: Snowflake) {
    // The loop and the count use the selection of the render in which the button was pressed, so
    // they don't change while people leave the state below. That is also why the state is updated
    // with a function and not from this older list.
    const { length: count } = selected
    for (const userId of selected) {
      await addGroupRecipient(channelId, userId)
      // People who were added leave the selection, so that a retry after a failure adds only the others.
      setChosen((current) => current.filter((id) => id !== userId))
    }
    return t('picker.added', { count })
  }
  // Both requests go through the same run call. The text from add, or undefined from open, reaches
  // done, which closes the picker and hands the text back to run.
  function confirm() {
    if (selected.length === 0) return
    void run<string | undefined>(() => (mode.kind === 'add' ? add(mode.channelId) : open()), {
      done(text) {
        onClose()
        return text
      },
    })
  }

  // In the mode 'new' the label follows the selection: up to one person shows 'picker.openDm', and
  // from the second on it is 'picker.createGroup'.
  const confirmText = mode.kind === 'add' ? 'picker.add' : isGroup ? 'picker.createGroup' : 'picker.openDm'
  return (
    <Modal
      open
      onOpenChange={(isOpen) => !isOpen && onClose()}
      title={t(mode.kind === 'add' ? 'picker.addTitle' : 'picker.title')}
      description={mode.kind === 'add' ? t('picker.addDescription', { count: seats }) : t('picker.description')}
      dismissable={!isBusy}
      footer={
        <>
          <Button variant="ghost" disabled={isBusy} onClick={onClose}>
            {t('actions.cancel')}
          </Button>
          <Button loading={isBusy} disabled={selected.length === 0} onClick={confirm}>
            {t(confirmText)}
          </Button>
        </>
      }
    >
      {friends.length === 0 ? (
        <EmptyState
          kind="no-friends"
          size={110}
          headingLevel={3}
          title={t('picker.noFriends')}
          description={null}
          action={
            hasPage('/friends') && (
              <Button
                variant="secondary"
                onClick={() => {
                  onClose()
                  void navigate('/friends?tab=add')
                }}
              >
                {t('friends.addFriend')}
              </Button>
            )
          }
        />
      ) : (
        <div className="group-picker">
          <Input
            type="search"
            icon="search"
            autoFocus
            placeholder={t('picker.search')}
            aria-label={t('picker.search')}
            value={search}
            onChange={(event) => setSearch(event.target.value)}
          />
          {selected.length > 0 && (
            <div
              className="group-picker-chips"
              role="group"
              aria-label={t('picker.selected', { count: selected.length })}
            >
              {selected.map((userId) => {
                // Names are looked up among all candidates and not among the search results, so a
                // chip keeps its name while the search hides its row. An id that isn't among the
                // candidates, such as a preselected person who is no friend, shows the dots.
                const shown = candidates.find(({ id }) => id === userId)?.displayName ?? '…'
                return (
                  <Chip
                    key={userId}
                    selected
                    aria-label={t('picker.remove', { name: shown })}
                    onRemove={() => toggle(userId)}
                  >
                    <span className="qv-truncate">{shown}</span>
                  </Chip>
                )
              })}
            </div>
          )}
          <p className="qv-t-caption qv-c-3" aria-live="polite">
            {isFull ? t('picker.full', { count: seats }) : t('picker.left', { count: seats - selected.length })}
          </p>
          <FriendRows
            // A new search starts at the top of the list.
            key={search}
            presences={presences}
            people={candidates.filter((user) => matchesPersonQuery(user, search))}
            selected={selected}
            isFull={isFull}
            onToggle={toggle}
          />
          {isGroup && (
            <Input
              label={t('picker.groupName')}
              placeholder={t('picker.groupNamePlaceholder')}
              maxLength={LIMITS.groupNameLength}
              value={name}
              onChange={(event) => setName(event.target.value)}
            />
          )}
        </div>
      )}
    </Modal>
  )
}

interface FriendRowsProps extends Pick<GatewayState, 'presences'> {
  people: readonly User[]
  selected: readonly Snowflake[]
  isFull: boolean
  onToggle: (userId: Snowflake) => void
}

function FriendRows({ people, presences, selected, isFull, onToggle }: FriendRowsProps) {
  const { t } = useI18nNamespace('social')
  // The list arrives already filtered by the search, so it can be empty although the user has
  // friends.
  if (people.length === 0) {
    return (
      <EmptyState kind="no-search-results" size={88} headingLevel={3} title={t('picker.noMatch')} description={null} />
    )
  }
  return (
    <div className="group-picker-list" role="group" aria-label={t('picker.friends')}>
      <NearRows
        items={people}
        itemKey={({ id }) => id}
        opening={OPENING_ROWS}
        renderItem={(user) => {
          const person = selectPersonView({ presences }, user)
          // When the seats are full, only the rows that aren't selected are disabled. The selected
          // ones stay usable, as unticking one is how a seat becomes free again.
          const isOn = selected.includes(user.id)
          return (
            <CheckRow key={user.id} checked={isOn} disabled={isFull && !isOn} onToggle={() => onToggle(user.id)}>
              <Avatar person={person} size={32} status={person.status} decorative />
              <b className="qv-truncate">{user.displayName}</b>
              <span className="qv-t-sm qv-c-3 qv-truncate">@{user.username}</span>
            </CheckRow>
          )
        }}
      />
    </div>
  )
}
