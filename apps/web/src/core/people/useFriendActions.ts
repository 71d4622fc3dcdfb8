import { useToast } from '@kelva/ui'
import { useGatewayStore } from '../realtime/store'
import type { RelationshipType, User } from '../records'
import { useI18nNamespace } from '../texts/i18n'
import { useSocialErrorText } from './conversations'
import { acceptFriendRequest, unblockUser } from './relationships'

export interface FriendActions {
  relationship: RelationshipType | null
  /** Whether the user could become a friend of this person now. */
  canBefriend: boolean
  befriendLabel: string
  /** Accepts the person's request, or asks for their friendship. */
  befriend: () => Promise<void>
  unblock: () => Promise<void>
}

/** How the user stands with somebody, and what they can change about it. Results are told in toasts. */
export function useFriendActions(person: User | undefined): FriendActions {
  const { t } = useI18nNamespace('social')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const relationship = useGatewayStore((state) => (person && state.relationships[person.id]?.type) ?? null)
  const isAsked = relationship === 'PENDING_IN'

  async function run(work: Promise<unknown>, success: string) {
    try {
      await work
      toast({ tone: 'success', title: t(success, { name: person?.displayName }) })
    } catch (error) {
      toast({ tone: 'error', title: errorText(error) })
    }
  }
  return {
    relationship,
    canBefriend: !!person && !person.bot && !person.deactivated && (relationship === null || isAsked),
    befriendLabel: t(isAsked ? 'card.accept' : 'card.addFriend'),
    befriend: async () =>
      person && run(acceptFriendRequest(person.id), isAsked ? 'friends.accepted' : 'friends.requestSent'),
    unblock: async () => person && run(unblockUser(person.id), 'blocked.unblocked'),
  }
}
