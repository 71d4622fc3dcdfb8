/*
 * Edits one arena game, or starts a new one when the game is null, in a dialog that asks for a
 * reason before saving. startOf turns the game into form values, with team sizes, ranks and roles
 * flattened to text. The fields change that form, and isComplete runs it through gameBody to
 * decide whether it can be confirmed. On confirmation, saveGame calls back with a game, and
 * gameBody parses the text again and gives the ranks and roles the identifiers of that game's
 * entries. The picture has its own state and joins the request at the end.
 */
import { ARENA_LIMITS, ARENA_MODES, ARENA_PLATFORMS } from '@kelva/contract/arena'
import type { StaffArenaGame } from '@kelva/contract/staff/arena'
import { Chip, Input, TextArea } from '@kelva/ui'
import { type ReactNode, useId, useState } from 'react'
import { SwitchRow } from '../../../../shell/settingsKit'
import { ReasonConfirmDialog, StaffCodeField, StaffNumberField, useStaffI18n, useStaffWrite } from '../../kit'
import { storedSetting, useStaffSettings } from '../../settings/api'
import { LabelledCheckbox } from '../../storefront/StorefrontExtrasFields'
import { StorefrontImageField } from '../../storefront/StorefrontImageField'
import { useEditorForm } from '../../storefront/useEditorForm'
import { useUploads } from '../../storefront/useUploads'
import { attachmentMember, type ImageFieldValue } from '../../storefront/values'
import { saveGame, staffArenaKeys } from '../api'
import { matchExistingIds, parseRanks, parseRoles, parseTeamSizes, rolesToText } from './gameLists'
import '../staffArena.css'
import '../../kit/staffGrids.css'

/**
 * Two to 40 characters: a lowercase letter or digit first, then at least one more letter, digit or
 * hyphen. "a1" and "a-" pass; "a", "-a" and "A1" do not. The upper end agrees with the field's
 * maxLength of 40, so change both together.
 */
const SLUG = /^[a-z0-9][a-z0-9-]{1,39}$/
const POSITION_MAX = 10_000
/**
 * ranksMax and rolesMax appear in the help texts and also block saving in isComplete. teamSizeMax
 * is used here for the help text alone, because parseTeamSizes drops larger sizes itself.
 */
const { teamSizeMax, ranksMax, rolesMax } = ARENA_LIMITS

/** The values of a game, or those of a new one. Lists are edited as text. */
const startOf = (game: StaffArenaGame | null) => ({
  name: game?.name ?? '',
  shortName: game?.shortName ?? '',
  slug: game?.slug ?? '',
  position: game?.position ?? 0,
  enabled: game?.enabled ?? false,
  platforms: game?.platforms ?? [ARENA_PLATFORMS[0]],
  teamSizes: game?.teamSizes.join(', ') ?? '2, 3, 5',
  regions: game?.regions ?? ['TR'],
  modes: ARENA_MODES.map((code) => {
    // Undefined both for a new game and for a mode that the game does not have. The isOn line
    // tells the two apart: a new game starts with every mode on, an existing one with just those
    // it has.
    const mode = game?.modes.find((one) => one.code === code)
    // isOn decides whether the mode is sent at all, while enabled is a value sent with it. A mode
    // missing from an existing game gets isOn false but enabled true, so ticking it adds an open
    // mode.
    return {
      code,
      isOn: !game || mode !== undefined,
      enabled: mode?.enabled ?? true,
      rankRequired: mode?.rankRequired ?? code === 'RANKED',
    }
  }),
  ranks: game?.ranks.map(({ name }) => name).join('\n') ?? '',
  roles: rolesToText(game?.roles ?? []),
})
/**
 * Derived from startOf, so a field added there also becomes part of the form and, through the
 * spread in gameBody, of the request.
 */
type GameForm = ReturnType<typeof startOf>

/** The request for a game, without its picture. */
function gameBody(form: GameForm, game: StaffArenaGame | null) {
  // Parsed once and used twice: the names go to matchExistingIds, which knows nothing of team
  // limits, and the limits are put back afterwards.
  const roles = parseRoles(form.roles)
  // The result has one entry per name in the same order, which the join by line below relies on.
  // With an existing role "Tank" of id 7, the text "Tank | 2" and "Healer" on two lines becomes id
  // 7 with a limit of 2, and a role without an id whose limit is null.
  const roleIds = matchExistingIds(
    roles.map(({ name }) => name),
    game?.roles ?? [],
  )
  // The spread has to come first, since the members after it replace the edited text with parsed
  // lists. Slug, position, enabled, platforms and regions pass through as they are. In modes, isOn
  // is taken out of each entry, and an empty array makes flatMap leave out a mode that is off.
  return {
    ...form,
    name: form.name.trim(),
    shortName: form.shortName.trim(),
    teamSizes: parseTeamSizes(form.teamSizes),
    modes: form.modes.flatMap(({ isOn, ...mode }) => (isOn ? mode : [])),
    ranks: matchExistingIds(parseRanks(form.ranks), game?.ranks ?? []),
    // By their line numbers: two roles may have the same name until the server refuses that.
    roles: roleIds.map((role, line) => ({ ...role, maxPerTeam: roles[line]?.maxPerTeam ?? null })),
  }
}

/**
 * Checks the parsed request rather than the text, so team sizes of "1, x" count as empty and block
 * saving. Null is enough for the game here, because identifiers change neither the names nor the
 * length of a list.
 */
function isComplete(form: GameForm): boolean {
  const { slug, name, shortName, platforms, teamSizes, regions, modes, ranks, roles } = gameBody(form, null)
  // Ranks and roles are left out because a game may have none; they have just an upper limit
  // below.
  const lists = [platforms, teamSizes, regions, modes]
  // Both names are already trimmed by gameBody, so one made of spaces counts as empty.
  const isFilled = Boolean(name && shortName) && lists.every((list) => list.length > 0)
  return SLUG.test(slug) && isFilled && ranks.length <= ranksMax && roles.length <= rolesMax
}

/**
 * Returns a new array and leaves the form's own one unchanged. An item that is added again goes to
 * the end: removing TR from TR, EU and choosing it again gives EU, TR. The comma in the type
 * parameter keeps TSX from reading it as a tag.
 */
const toggled = <Item,>(items: readonly Item[], item: Item): Item[] =>
  items.includes(item) ? items.filter((one) => one !== item) : [...items, item]

interface ArenaGameEditorProps {
  /**
   * Null for a new game.
   */
  game: StaffArenaGame | null
  onClose: () => void
}

export function ArenaGameEditor({ game, onClose }: ArenaGameEditorProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // The image field reports through onBusy, and saving is blocked during an upload so that the
  // request cannot go out before its attachment is known.
  const { isUploading, onBusy } = useUploads()
  // Supplies the region chips. Without a stored arena setting no chips are drawn, but the regions
  // already in the form stay there and still count in isComplete.
  const settings = useStaffSettings()
  // The fields and isComplete read form, whereas the request uses formOver with the game that
  // saveGame hands over.
  const { form, change, formOver } = useEditorForm(game, startOf)
  const [image, setImage] = useState<ImageFieldValue>(null)
  // Replaces the edited members of one mode and keeps the others. Switching a mode off leaves its
  // two other flags alone, so they are back when it is switched on again.
  const changeMode = (code: string, edits: Partial<GameForm['modes'][number]>) =>
    change({ modes: form.modes.map((mode) => (mode.code === code ? { ...mode, ...edits } : mode)) })
  // The request is built inside saveGame's callback, not before it, so that the form values and
  // the identifiers come from the same game. Matching against the game prop instead could give
  // ranks the identifiers of entries that have changed since the dialog opened.
  return (
    <ReasonConfirmDialog
      title={game ? t('arena.games.editTitle', { name: game.name }) : t('arena.games.new')}
      description={t('arena.games.dialogLead')}
      confirmLabel={t('actions.save')}
      canConfirm={isComplete(form) && !isUploading}
      onConfirm={(reason) =>
        write(
          () =>
            saveGame(game, (newest) => ({
              ...gameBody(formOver(newest), newest),
              ...attachmentMember('imageAttachmentId', image),
              reason,
            })),
          { done: null, refresh: [staffArenaKeys.games] },
        )
      }
      onClose={onClose}
    >
      <div className="staff-pair">
        <Input
          label={t('arena.games.name')}
          value={form.name}
          maxLength={60}
          onChange={({ target }) => change({ name: target.value })}
        />
        <Input
          label={t('arena.games.shortName')}
          value={form.shortName}
          maxLength={12}
          onChange={({ target }) => change({ shortName: target.value })}
        />
        <StaffCodeField
          label={t('arena.games.slug')}
          help={t('arena.games.slugHelp')}
          value={form.slug}
          maxLength={40}
          onValueChange={(slug) => change({ slug })}
        />
        <StaffNumberField
          label={t('arena.games.position')}
          value={form.position}
          min={0}
          max={POSITION_MAX}
          onValueChange={(position) => change({ position })}
        />
      </div>
      <SwitchRow
        label={t('arena.games.enabled')}
        description={t('arena.games.enabledHelp')}
        checked={form.enabled}
        onChange={(enabled) => change({ enabled })}
      />
      <StorefrontImageField
        label={t('arena.games.image')}
        help={t('arena.games.imageHelp')}
        purpose="cover"
        current={game?.image?.url}
        value={image}
        onChange={setImage}
        onBusy={onBusy}
      />
      <Choices label={t('arena.games.platforms')}>
        {ARENA_PLATFORMS.map((platform) => (
          <Chip
            key={platform}
            selected={form.platforms.includes(platform)}
            onClick={() => change({ platforms: toggled(form.platforms, platform) })}
          >
            {t(`arena.platforms.${platform}`)}
          </Chip>
        ))}
      </Choices>
      <Input
        label={t('arena.games.sizes')}
        help={t('arena.games.sizesHelp', { max: teamSizeMax })}
        value={form.teamSizes}
        onChange={({ target }) => change({ teamSizes: target.value })}
      />
      <Choices label={t('arena.games.regions')}>
        {storedSetting(settings.data, 'arena')?.value.regions.map(({ code, label }) => (
          <Chip
            key={code}
            selected={form.regions.includes(code)}
            onClick={() => change({ regions: toggled(form.regions, code) })}
          >
            {`${label.tr} (${code})`}
          </Chip>
        ))}
      </Choices>
      {form.modes.map(({ code, isOn, enabled, rankRequired }) => (
        <Choices key={code} label={t(`arena.modes.${code}`)} isHidden>
          <LabelledCheckbox
            label={t(`arena.modes.${code}`)}
            checked={isOn}
            onChange={(checked) => changeMode(code, { isOn: checked })}
          />
          <LabelledCheckbox
            label={t('arena.games.rankRequired')}
            checked={rankRequired}
            disabled={!isOn}
            onChange={(checked) => changeMode(code, { rankRequired: checked })}
          />
          <LabelledCheckbox
            label={t('arena.games.modeOpen')}
            checked={enabled}
            disabled={!isOn}
            onChange={(checked) => changeMode(code, { enabled: checked })}
          />
        </Choices>
      ))}
      <TextArea
        label={t('arena.games.ranks')}
        help={t('arena.games.ranksHelp', { max: ranksMax })}
        value={form.ranks}
        rows={6}
        onChange={({ target }) => change({ ranks: target.value })}
      />
      <TextArea
        label={t('arena.games.roles')}
        help={t('arena.games.rolesHelp', { max: rolesMax })}
        value={form.roles}
        rows={4}
        onChange={({ target }) => change({ roles: target.value })}
      />
    </ReasonConfirmDialog>
  )
}

/** Several options with a common label. */
function Choices({ label, isHidden, children }: { label: string; isHidden?: boolean; children: ReactNode }) {
  // The editor draws several groups at once, so each needs its own id for aria-labelledby.
  const id = useId()
  // The label stays in the document even with isHidden, because the group takes its accessible
  // name from it. Mode rows use this, as their first checkbox already shows the same text.
  return (
    <div role="group" aria-labelledby={id} className="staff-arena-rows">
      <span id={id} className={isHidden ? 'qv-sr' : 'qv-t-label'}>
        {label}
      </span>
      <div className={isHidden ? 'staff-arena-mode' : 'staff-arena-chips'}>{children}</div>
    </div>
  )
}
