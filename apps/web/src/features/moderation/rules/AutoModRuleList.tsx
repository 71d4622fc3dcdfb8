/*
 * Lists the rules of a community together with their number and the limit. Creating and editing
 * are passed to the parent, while deleting happens here: a row hands over its rule, which opens
 * the confirm dialog, and confirming runs `deleteRule`. The loaded list also decides whether the
 * create button can be used.
 */
import { AUTOMOD_LIMITS, type AutoModRule } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Button, claimFocus, EmptyState, Icon, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { LoadedData, SettingsBlock } from '../../../shell/settingsKit'
import { useSafetyI18n } from '../safety/texts'
import { AutoModRuleRow } from './AutoModRuleRow'
import { deleteAutoModRule, useAutoModRules } from './api'
import './rules.css'

interface AutoModRuleListProps {
  communityId: Snowflake
  onCreate: () => void
  onEdit: (ruleId: Snowflake) => void
}

/** The rules of a community, each with its switch. */
export function AutoModRuleList({ communityId, onCreate, onEdit }: AutoModRuleListProps) {
  const { t } = useSafetyI18n()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const rules = useAutoModRules(communityId)
  // Doubles as the open state of the dialog, with null for closed. The whole rule is kept and not
  // just its id, so the dialog can still name it when the row has already left the list.
  const [deleting, setDeleting] = useState<AutoModRule | null>(null)
  const createButton = useRef<HTMLButtonElement>(null)
  const max = AUTOMOD_LIMITS.rulesPerCommunity
  // False while the rules are loading, so the create button also tests for the data itself. `>=`
  // covers a list that is already above the limit.
  const isFull = rules.data !== undefined && rules.data.length >= max

  // The steps after the request run only if it succeeds. A failure rejects the promise handed to
  // the dialog, so the focus does not move and no success is announced.
  async function deleteRule({ id }: AutoModRule) {
    await deleteAutoModRule(queryClient, communityId, id)
    // The row is gone, and with it the button that had the focus.
    if (createButton.current) claimFocus(createButton.current)
    toast({ id: 'automod-deleted', tone: 'success', title: t('automod.deleted') })
  }

  // The dialog stands beside the list and not inside a row; there it would be unmounted together
  // with the row of the deleted rule.
  return (
    <SettingsBlock
      id="cs-sec-automod"
      title={t('automod.title')}
      description={t('automod.description')}
      actions={
        <Button
          ref={createButton}
          size="sm"
          icon="plus"
          data-automod-create
          disabled={!rules.data || isFull}
          onClick={onCreate}
        >
          {t('automod.create')}
        </Button>
      }
    >
      <LoadedData query={rules} rows={3}>
        {(list) => (
          <>
            <p className="qv-t-caption qv-c-3 mod-rules-count">
              {t('automod.count', { count: list.length, max })}
              {isFull && ` — ${t('automod.limitReached', { max })}`}
            </p>
            {list.length > 0 ? (
              <ul className="mod-rules" aria-label={t('automod.listLabel')}>
                {list.map((rule) => (
                  <AutoModRuleRow key={rule.id} rule={rule} onEdit={onEdit} onDelete={setDeleting} />
                ))}
              </ul>
            ) : (
              <EmptyState
                illustration={<Icon name="bot" size={40} />}
                headingLevel={3}
                title={t('automod.emptyTitle')}
                description={t('automod.emptyDescription')}
              />
            )}
          </>
        )}
      </LoadedData>
      {deleting && (
        <AsyncConfirmDialog
          title={t('automod.deleteTitle')}
          description={t('automod.deleteBody', { name: deleting.name })}
          confirmLabel={t('automod.deleteConfirm')}
          destructive
          onConfirm={() => deleteRule(deleting)}
          onClose={() => setDeleting(null)}
        />
      )}
    </SettingsBlock>
  )
}
