/** Age-restricted channels stay closed until an adult has said, once on this device, that they are one. */
import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { OWN_STORAGE, onOwnStorage } from '../account/ownStorage'
import { readStoredJson, writeStoredJson } from '../host/storage'
import { type GatewayState, useGatewayStore } from '../realtime/store'

/** No date of birth, too young by it, or not asked yet. */
export type AgeBarrier = 'birth-date' | 'minor' | 'question'

const readAnswer = () => ({ saysAdult: readStoredJson(OWN_STORAGE.saysAdult, false) })
const useAnswerStore = create(readAnswer)
onOwnStorage(() => useAnswerStore.setState(readAnswer()))
// Answered in another tab.
addEventListener('storage', ({ key }) => {
  if (key === OWN_STORAGE.saysAdult) useAnswerStore.setState(readAnswer())
})

export function confirmAdult(): void {
  writeStoredJson(OWN_STORAGE.saysAdult, true)
  useAnswerStore.setState({ saysAdult: true })
}

function barrierOf({ channels, me, settings }: GatewayState, channelId: Snowflake, saysAdult: boolean) {
  if (!channels[channelId]?.nsfw) return null
  if (me?.birthDateMissing) return 'birth-date'
  if (settings?.privacy.minor) return 'minor'
  return saysAdult ? null : 'question'
}

/** Whether the server, too, keeps the channel from the user. The question is asked by this device alone. */
export const needsAge = (state: GatewayState, channelId: Snowflake): boolean =>
  barrierOf(state, channelId, true) !== null

/** Why the channel is closed to the user, or null. For a thread, ask about its parent. */
export function useAgeBarrier(channelId: Snowflake): AgeBarrier | null {
  const { saysAdult } = useAnswerStore()
  return useGatewayStore((state) => barrierOf(state, channelId, saysAdult))
}

export const isClosedByAge = (channelId: Snowflake): boolean =>
  barrierOf(useGatewayStore.getState(), channelId, useAnswerStore.getState().saysAdult) !== null
