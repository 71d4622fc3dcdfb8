/*
 * Loads the staff settings, picks the showcase out of them and lets two cards edit one shared
 * draft. The list changes the order and removes, the search panel appends, and since both go
 * through the same setDraft, each sees the other's changes before anything is saved.
 * ShowcaseEditor is a separate component because its hooks need the loaded setting and cannot be
 * called inside the render callback of StaffData.
 */
import { StaffData, StaffSectionHeader, useStaffI18n, useStaffPermission } from '../kit'
import { storedSetting, useStaffSettings } from '../settings/api'
import { useSettingDraft } from '../settings/useSettingDraft'
import { AddCommunityPanel } from './AddCommunityPanel'
import { PickedCommunities } from './PickedCommunities'

type Stored = ReturnType<typeof storedSetting<'discoveryShowcase'>>

/** The communities that Discover shows first. */
export function ShowcaseEditorPage() {
  const { t } = useStaffI18n()
  const query = useStaffSettings()
  return (
    <>
      <StaffSectionHeader title={t('sections.showcase')} description={t('showcase.lead')} />
      <StaffData query={query} rows={4}>
        {(answer) => <ShowcaseEditor stored={storedSetting(answer, 'discoveryShowcase')} />}
      </StaffData>
    </>
  )
}

function ShowcaseEditor({ stored }: { stored: Stored }) {
  // Without this permission the search panel is left out and the list has no move or remove
  // buttons.
  const canEdit = useStaffPermission('communities.moderate')
  const draft = useSettingDraft('discoveryShowcase', stored)
  // New ids are appended, so they start in the last place. Duplicates and the maximum are not
  // checked here; the add buttons are disabled in both cases.
  const { communityIds } = draft.draft
  return (
    <>
      <PickedCommunities draft={draft} stored={stored} canEdit={canEdit} />
      {canEdit && (
        <AddCommunityPanel
          picked={communityIds}
          onAdd={(id) => draft.setDraft({ communityIds: [...communityIds, id] })}
        />
      )}
    </>
  )
}
