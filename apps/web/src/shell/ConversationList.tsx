import { IconButton, Tooltip } from '@kelva/ui'
import { PRIMARY_KEY, spokenShortcut } from '@kelva/ui/primaryKey'
import { useEffect, useId, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { canShow } from '../core/frame/shellModules'
import { openNewGroupDm } from '../core/frame/shellStores'
import { DM_LIST_LIMIT, sortDmsByActivity } from '../core/people/conversations'
import { useGatewayStore } from '../core/realtime/store'
import { ensureNamespaces } from '../core/texts/i18n'
import { ConversationRow } from './ConversationRow'
import { useCloseDm } from './useCloseDm'

/** The user's most recently active conversations. */
export function ConversationList() {
  const { t } = useTranslation('shell')
  const { pathname } = useLocation()
  const labelId = useId()
  const conversations = useGatewayStore((state) => state.privateChannels)
  const shown = useMemo(() => sortDmsByActivity(Object.values(conversations)).slice(0, DM_LIST_LIMIT), [conversations])
  const { requestClose, dialog } = useCloseDm()
  // The names of the rows come from a namespace that does not belong to the frame.
  useEffect(() => void ensureNamespaces(['social']), [])

  return (
    <>
      <div className="shell-sidebar-head">
        <span id={labelId} className="qv-t-micro">
          {t('nav.dms')}
        </span>
        {canShow('group-picker') && (
          <Tooltip content={t('nav.newDm')} keys={[PRIMARY_KEY, 'Shift', 'N']}>
            <IconButton
              size="sm"
              icon="plus"
              label={t('nav.newDm')}
              nativeTitle={false}
              aria-keyshortcuts={spokenShortcut('Shift+N')}
              onClick={() => openNewGroupDm()}
            />
          </Tooltip>
        )}
      </div>
      <ul className="shell-dms" aria-labelledby={labelId}>
        {shown.map((dm) => (
          <ConversationRow key={dm.id} dm={dm} path={pathname} onClose={requestClose} />
        ))}
      </ul>
      {dialog}
    </>
  )
}
