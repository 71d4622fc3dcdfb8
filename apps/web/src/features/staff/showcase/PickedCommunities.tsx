/*
 * Shows the draft's community ids as a numbered list that can be reordered and shortened, with a
 * footer for saving. It keeps no state: each button works out the complete new list of ids and
 * hands it to draft.setDraft, and the rows follow from the changed draft. The ids alone decide
 * which rows exist and in which order. The details requested for each id add the name, icon and
 * badge, matched to the row by index.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffCommunityDetail } from '@kelva/contract/staff/accounts'
import { SHOWCASE_MAX, type StaffSetting } from '@kelva/contract/staff/settings'
import { Badge, Banner, IconButton } from '@kelva/ui'
import { useQueries } from '@tanstack/react-query'
import { communityQuery } from '../communities/api'
import { useStaffI18n } from '../kit'
import { SettingCard, SettingSaveFooter } from '../settings/SettingCard'
import type { SettingDraft } from '../settings/useSettingDraft'
import { CommunityLine } from './CommunityLine'
import '../kit/staffLists.css'
import './showcase.css'

/**
 * A detail read less than a minute ago is taken from the cache when its row appears again, unless
 * it was invalidated meanwhile.
 */
const FRESH_MS = 60_000

interface PickedCommunitiesProps {
  draft: SettingDraft<'discoveryShowcase'>
  /**
   * Goes to the card as the stored setting; the rows come from the draft, which may differ from
   * it.
   */
  stored: StaffSetting | undefined
  canEdit: boolean
}

export function PickedCommunities({ draft, stored, canEdit }: PickedCommunitiesProps) {
  const { t } = useStaffI18n()
  const { communityIds } = draft.draft
  /** Two people may have added communities at the same time. */
  const surplus = communityIds.length - SHOWCASE_MAX
  // Separate requests: a community that cannot be read can still be moved or removed.
  const details = useQueries({ queries: communityIds.map((id) => ({ ...communityQuery(id), staleTime: FRESH_MS })) })
  // Filters by value, so it would remove all copies of a repeated id. The id is also the key of
  // its row, so the list relies on each id occurring once.
  const without = (id: Snowflake) => communityIds.filter((one) => one !== id)
  const pick = (ids: Snowflake[]) => draft.setDraft({ communityIds: ids })
  // With 7 ids and a maximum of 6 the surplus is 1: the title counts all 7, the banner asks for
  // one to go, and canSave stays false until the surplus is 0 or less.
  return (
    <SettingCard
      id="setting-showcase"
      title={t('showcase.picked', { count: communityIds.length, max: SHOWCASE_MAX })}
      description={canEdit ? t('showcase.pickedHelp') : undefined}
      setting={stored}
      footer={<SettingSaveFooter draft={draft} canEdit={canEdit} canSave={surplus <= 0} />}
    >
      {surplus > 0 && (
        <Banner tone="warning" icon="warning">
          {t('showcase.tooMany', { max: SHOWCASE_MAX, count: surplus })}
        </Banner>
      )}
      {communityIds.length === 0 && <p className="qv-t-sm qv-c-3">{t('showcase.none')}</p>}
      {communityIds.length > 0 && (
        <ol className="staff-lines" data-testid="showcase-picked">
          {communityIds.map((id, index) => (
            <li key={id} className="staff-pick">
              <span className="staff-pick-place">{index + 1}</span>
              <PickedCommunity id={id} detail={details[index]?.data} />
              {canEdit && (
                <PickButtons
                  name={details[index]?.data?.name ?? id}
                  isFirst={index === 0}
                  isLast={index === communityIds.length - 1}
                  onMove={(step) => pick(without(id).toSpliced(index + step, 0, id))}
                  onRemove={() => pick(without(id))}
                />
              )}
            </li>
          ))}
        </ol>
      )}
    </SettingCard>
  )
}

function PickedCommunity({ id, detail }: { id: Snowflake; detail: StaffCommunityDetail | undefined }) {
  const { t } = useStaffI18n()
  // There is no detail while the request runs or after it failed; in both cases the id stands in
  // for the name, and the buttons beside it work as usual.
  if (!detail) return <span className="staff-pick-name qv-t-sm">{id}</span>
  // One of the three conditions is enough. The badge is just a notice: the community keeps its
  // place until someone removes it.
  const isGone = !detail.discoverable || detail.suspended || detail.discoveryBlocked
  return (
    <>
      <CommunityLine community={detail} />
      {isGone && <Badge tone="warning">{t('showcase.gone')}</Badge>}
    </>
  )
}

interface PickButtonsProps {
  name: string
  /**
   * Turns off the upward button. At index 0 a step of -1 would give toSpliced the index -1, which
   * counts from the end and would put the community near the bottom.
   */
  isFirst: boolean
  isLast: boolean
  /**
   * The parent takes the id out and inserts it again at its old index plus step. In 1, 404, 2 the
   * id 404 has index 1: step -1 inserts it at 0 and gives 404, 1, 2, while step 1 inserts it at 2
   * and gives 1, 2, 404.
   */
  onMove: (step: 1 | -1) => void
  onRemove: () => void
}

function PickButtons({ name, isFirst, isLast, onMove, onRemove }: PickButtonsProps) {
  const { t } = useStaffI18n()
  return (
    <span className="staff-pick-buttons">
      <IconButton
        size="sm"
        icon="chevron-up"
        label={t('showcase.up', { name })}
        disabled={isFirst}
        onClick={() => onMove(-1)}
      />
      <IconButton
        size="sm"
        icon="chevron-down"
        label={t('showcase.down', { name })}
        disabled={isLast}
        onClick={() => onMove(1)}
      />
      <IconButton size="sm" icon="close" label={t('showcase.remove', { name })} onClick={onRemove} />
    </span>
  )
}
