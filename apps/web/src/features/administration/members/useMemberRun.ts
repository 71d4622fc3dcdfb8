import type { Member, Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { refreshMemberLists } from '../../../shell/menus/memberRoles'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { type BulkResult, runBulk } from './runBulk'

const NAMED_FAILURES = 3

export interface RunProgress {
  done: number
  total: number
}

/** The running bulk action of each community. It continues on other pages, and a second one must wait. */
const useRuns = create<Record<Snowflake, RunProgress | undefined>>()(() => ({}))
onAccountChange(() => useRuns.setState({}, true))

export const memberDisplayName = ({ nickname, user }: Pick<Member, 'nickname' | 'user'>) => nickname || user.displayName

/** Acts on many members of a community and tells how it went. */
export function useMemberRun(communityId: Snowflake) {
  const progress = useRuns((runs) => runs[communityId])
  const report = useReportBulkResult()

  /** `title` says for how many it worked. */
  async function run(
    members: readonly Member[],
    action: (member: Member) => Promise<unknown>,
    title: (count: number) => string,
  ): Promise<void> {
    if (members.length === 0 || useRuns.getState()[communityId]) return
    const actorId = useGatewayStore.getState().me?.id
    const mayGoOn = () => {
      const { me, communities } = useGatewayStore.getState()
      return me?.id === actorId && communityId in communities
    }
    const show = (shown?: RunProgress) => useRuns.setState({ [communityId]: shown })
    const onProgress = (done: number, total: number) => show({ done, total })
    const result = await runBulk(members, action, { onProgress, mayGoOn })
    if (useGatewayStore.getState().me?.id === actorId) show()
    if (!mayGoOn()) return
    refreshMemberLists(communityId)
    report(result, title(result.ok.length))
  }

  return { progress, run }
}

/** One notice for a whole run; it stays when something failed. */
function useReportBulkResult(): (result: BulkResult<Member>, title: string) => void {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  return ({ ok, skipped, failed }, title) => {
    const [first] = failed
    if (!first) {
      const sub = skipped.length > 0 ? t('members.bulk.skipped', { count: skipped.length }) : undefined
      toast({ tone: 'success', title, sub })
      return
    }
    const names = failed.slice(0, NAMED_FAILURES).map(({ item }) => memberDisplayName(item))
    const reason = errorText(first.error)
    toast({
      tone: ok.length > 0 ? 'warning' : 'error',
      title,
      sub: t('members.bulk.failedSummary', { count: failed.length, names: names.join(', '), reason }),
      duration: 0,
    })
  }
}
