import type { RelationshipType, Snowflake, User } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useGatewayStore } from '../realtime/store'
import { useI18nNamespace } from '../texts/i18n'
import { useSocialErrorText } from './conversations'
import { acceptFriendRequest, removeRelationship, unblockUser } from './relationships'

export interface FriendActions {
  relationship: RelationshipType | null
  /** Whether the user could become a friend of this person now. */
  canBefriend: boolean
  befriendLabel: string
  /** Accepts the person's request, or asks for their friendship. */
  befriend: () => Promise<void>
  /** Declines the person's request, or takes back the user's own. */
  endRequest: () => Promise<void>
  unblock: () => Promise<void>
}

/** The user's relationship with somebody, and the actions that change it. Toasts report the results. */
export function useFriendActions(person: User | undefined): FriendActions {
  const { t } = useI18nNamespace('social')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const relationship = useGatewayStore((state) => (person && state.relationships[person.id]?.type) ?? null)
  const isAsked = relationship === 'PENDING_IN'

  /** `work` resolves with the text key of what to report, or with null. */
  async function run(work: (userId: Snowflake) => Promise<string | null>) {
    if (!person) return
    const id = `friend-${person.id}`
    try {
      const success = await work(person.id)
      if (success) toast({ id, tone: 'success', title: t(success, { name: person.displayName }) })
    } catch (error) {
      toast({ id, tone: 'error', title: errorText(error) })
    }
  }
  return {
    relationship,
    canBefriend: !!person && !person.bot && !person.deactivated && (relationship === null || isAsked),
    befriendLabel: t(isAsked ? 'card.accept' : 'card.addFriend'),
    befriend: () =>
      run(async (userId) => {
        const outcome = await acceptFriendRequest(userId)
        return outcome && `friends.${outcome}`
      }),
    endRequest: () =>
      run(async (userId) => {
        await removeRelationship(userId)
        return null
      }),
    unblock: () =>
      run(async (userId) => {
        await unblockUser(userId)
        return 'blocked.unblocked'
      }),
  }
}
