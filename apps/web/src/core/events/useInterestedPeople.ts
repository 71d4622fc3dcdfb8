import type { ScheduledEvent } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { useGatewayStore } from '../realtime/store'
import { toBasicPersonView } from '../realtime/views'

/** Some of those who want to come, as the server chose them; the viewer is added or removed by their own choice. */
export function useInterestedPeople({ interestedSample, me }: ScheduledEvent): PersonView[] {
  const self = useGatewayStore((state) => state.me)
  const others = interestedSample.filter(({ id }) => id !== self?.id)
  return (me.interested && self ? [self, ...others] : others).map((user) => toBasicPersonView(user))
}
