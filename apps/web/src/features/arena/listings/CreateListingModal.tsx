/*
 * Lets the user fill in a new listing for a team and sends it. One draft holds the whole form: the
 * fields merge their changes into it, and the game chosen in it decides which modes, sizes,
 * regions, ranks and roles are offered. On submit the draft is joined with a fresh microphone
 * check and sent as an attempt, which is also given a way to find a listing that was made already.
 * Success brings a toast, a refresh of the cached listings and the end of the dialog.
 */
import { ARENA_LANGUAGES, ARENA_LIMITS, type ArenaCatalog, type ArenaGame } from '@kelva/contract/arena'
import { Chip, Input, Segmented, SelectField, Switch, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type ReactNode, useId, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useGatewayStore } from '../../../core/realtime/store'
import { useAttempt } from '../../../core/server/attempts'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { recordRow } from '../../../shell/parts/recordRow'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { invalidateArenaListings, listingApi, ownListingSince } from '../api'
import { useArenaText } from '../arenaText'
import { detectMicrophone } from '../detectMicrophone'
import { useRefusalText } from '../refusals'
import { hasLink } from '../rules'
import { useGameChoices } from '../useGameChoices'
import { gameChoice, type ListingDraft, listingFromDraft, newListingDraft } from './listingDraft'
import { RankRange } from './RankRange'
import './listings.css'

interface CreateListingModalProps {
  catalog: ArenaCatalog
  /** The one that the form begins with. */
  game: ArenaGame
  /**
   * Called after a listing has been made as well as when the user leaves the form.
   */
  onClose: () => void
}

export const CreateListingModal = recordRow(function CreateListingModal({
  catalog,
  game: firstGame,
  onClose,
}: CreateListingModalProps) {
  const { t } = useArenaText()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const attempt = useAttempt()
  const { isSending, error, submit } = useSubmission(useRefusalText())
  // Computed on the first render only, so a catalog that is read again while the form is open does
  // not reset what was entered. The region comes from the user's profile for the first game, and
  // is undefined where there is none.
  const [draft, setDraft] = useState(() =>
    newListingDraft(firstGame, catalog.profiles.find(({ gameId }) => gameId === firstGame.id)?.region),
  )
  // Merges into the newest draft, not the one of this render, so that two changes made before the
  // next render are both kept.
  const update = (changes: Partial<ListingDraft>) => setDraft((now) => ({ ...now, ...changes }))
  // Looked up on each render, so it follows the draft's game. If the catalog no longer holds that
  // game it is undefined, and the rank and role fields are left out.
  const game = catalog.games.find(({ id }) => id === draft.gameId)
  const { modes, sizes, regions } = useGameChoices(catalog, game)
  // A link in the description both shows the error under that field and blocks the submit button.
  const holdsLink = hasLink(draft.description)

  const open = () =>
    submit(async () => {
      // The arguments are evaluated first, so ownListingSince notes the listings cached before the
      // request goes out; a listing found later can then be told from those. The microphone is
      // checked inside the request function, so the answer is from the time of sending and not
      // from when the dialog opened.
      await attempt<unknown>(
        draft,
        async () => listingApi.create(listingFromDraft(draft, await detectMicrophone())),
        ownListingSince(queryClient, listingFromDraft(draft, false)),
      )
      // Reached only if the attempt did not throw. After a failure the dialog stays open with the
      // draft as it was.
      toast({ tone: 'success', title: t('create.created') })
      // Nothing can close the dialog meanwhile, so it does not wait for reads that may take long.
      void invalidateArenaListings(queryClient)
      onClose()
    })

  return (
    <FormDialog
      title={t('create.title')}
      description={t('create.lead', { minutes: catalog.limits.listingMinutes })}
      submitLabel={t('create.submit')}
      canSubmit={!holdsLink}
      isSending={isSending}
      onSubmit={() => void open()}
      onClose={onClose}
      size="md"
    >
      <SelectField
        label={t('create.game')}
        value={draft.gameId}
        onChange={({ target }) => {
          const chosen = catalog.games.find(({ id }) => id === target.value)
          // The fields that gameChoice returns replace those of the previous game in one update,
          // and the rest of the draft stays. An id that the catalog does not hold changes nothing.
          if (chosen) update(gameChoice(chosen))
        }}
      >
        {catalog.games.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </SelectField>
      <Choice label={t('create.mode')}>
        {(label) => (
          <Segmented label={label} options={modes} value={draft.mode} onValueChange={(mode) => update({ mode })} />
        )}
      </Choice>
      {regions.length > 1 && (
        <Choice label={t('create.region')}>
          {(label) => (
            <Segmented
              label={label}
              options={regions}
              value={draft.region}
              onValueChange={(region) => update({ region })}
            />
          )}
        </Choice>
      )}
      {sizes.length > 0 && (
        <Choice label={t('create.slots')}>
          {(label) => (
            <Segmented
              label={label}
              options={sizes}
              value={String(draft.teamSize)}
              onValueChange={(size) => update({ teamSize: Number(size) })}
            />
          )}
        </Choice>
      )}
      {game && game.ranks.length > 0 && <RankRange ranks={game.ranks} draft={draft} onChange={update} />}
      {game && game.roles.length > 0 && (
        <Choice label={t('create.roles')}>
          {(label) => (
            <div className="arena-create-roles" role="group" aria-label={label}>
              {game.roles.map(({ id, name }) => (
                <Chip
                  key={id}
                  selected={draft.roleIds.includes(id)}
                  onClick={() => setDraft((now) => ({ ...now, roleIds: toggled(now.roleIds, id) }))}
                >
                  {name}
                </Chip>
              ))}
            </div>
          )}
        </Choice>
      )}
      <Choice label={t('create.language')}>
        {(label) => (
          <Segmented
            label={label}
            options={ARENA_LANGUAGES.map((value) => ({ value, label: t(`listings.lang.${value}`) }))}
            value={draft.language}
            onValueChange={(language) => update({ language })}
          />
        )}
      </Choice>
      <SwitchRow
        label={t('create.mic')}
        checked={draft.micRequired}
        onChange={(micRequired) => update({ micRequired })}
      />
      <Input
        label={t('create.description')}
        placeholder={t('create.descriptionPlaceholder')}
        help={t('create.descriptionHelp', { max: ARENA_LIMITS.descriptionMax })}
        error={holdsLink && t('create.descriptionHelp', { max: ARENA_LIMITS.descriptionMax })}
        maxLength={ARENA_LIMITS.descriptionMax}
        autoComplete="off"
        value={draft.description}
        onChange={({ target }) => update({ description: target.value })}
      />
      <SwitchRow
        label={t('create.autoAccept')}
        help={t('create.autoAcceptHelp')}
        checked={draft.autoAccept}
        onChange={(autoAccept) => update({ autoAccept })}
      />
      <Audience draft={draft} onChange={update} />
      <DialogError text={error} />
    </FormDialog>
  )
})

/**
 * Builds a new array instead of changing the old one, which React needs to notice the change. With
 * ['a', 'b'], toggling 'a' gives ['b'], and toggling 'c' gives ['a', 'b', 'c'].
 */
const toggled = <Item,>(items: Item[], item: Item): Item[] =>
  items.includes(item) ? items.filter((one) => one !== item) : [...items, item]

/** A choice with its name above. */
function Choice({ label, children }: { label: string; children: (label: string) => ReactNode }) {
  // The visible name is hidden from screen readers because the same text is handed to the control
  // as its own label; otherwise it would be read twice.
  return (
    <div className="arena-create-choice">
      <div className="qv-field-label" aria-hidden="true">
        {label}
      </div>
      {children(label)}
    </div>
  )
}

interface SwitchRowProps {
  label: string
  help?: string
  checked: boolean
  onChange: (checked: boolean) => void
}

function SwitchRow({ label, help, checked, onChange }: SwitchRowProps) {
  // Ties the help text to its switch for screen readers, with an id of its own for each row.
  // Without help the attribute is left out, as it would point to nothing.
  const helpId = useId()
  return (
    <div className="arena-create-switch">
      <div>
        <div className="qv-t-label">{label}</div>
        {help && (
          <div id={helpId} className="qv-t-caption qv-c-3">
            {help}
          </div>
        )}
      </div>
      <Switch label={label} aria-describedby={help ? helpId : undefined} checked={checked} onCheckedChange={onChange} />
    </div>
  )
}

interface AudienceProps {
  draft: ListingDraft
  onChange: (changes: Partial<ListingDraft>) => void
}

/** Who sees the listing: everyone, or the members of one of the user's communities. */
function Audience({ draft, onChange }: AudienceProps) {
  const { t } = useArenaText()
  // The selector builds a new array each time it runs. useShallow returns the previous one while
  // the communities in it are the same, so unrelated store changes do not render this again. Ids
  // whose community is not in the store are dropped.
  const communities = useGatewayStore(
    useShallow(({ communityOrder, communities }) =>
      communityOrder.map((id) => communities[id]).filter((community) => community !== undefined),
    ),
  )
  // Without a community there is nothing to choose between, so the field is not shown and the
  // draft's communityId is left alone.
  if (communities.length === 0) return null
  // An option's value is a string, so null, meaning everyone, is shown as '' and turned back into
  // null when chosen.
  return (
    <SelectField
      label={t('create.community')}
      value={draft.communityId ?? ''}
      onChange={({ target }) => onChange({ communityId: target.value || null })}
    >
      <option value="">{t('create.public')}</option>
      {communities.map(({ id, name }) => (
        <option key={id} value={id}>
          {t('create.communityOnly', { name })}
        </option>
      ))}
    </SelectField>
  )
}
