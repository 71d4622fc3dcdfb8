/** The settings that the platform's operators change for everybody: the announcement, the features and the economy. */

import type {
  EconomyFlags,
  FeatureFlags,
  PlatformAnnouncement,
  PlatformConfig,
  PlatformConfigPatch,
} from '@kelva/contract/platformConfig'
import { useEffect, useState } from 'react'
import { create } from 'zustand'
import { isPhoneApp } from '../host/config'
import { useGatewayStore } from '../realtime/store'
import { readPublicConfig } from './publicConfig'
import { retryPause } from './retryPause'

export const ANNOUNCEMENT_REFRESH_MS = 300_000
export const ANNOUNCEMENT_TONES = { info: 'accent', warning: 'warning', danger: 'danger' } as const
const HIDDEN_ANNOUNCEMENT_KEY = 'kelva.announcement.hidden'

export const ACTIVITY_HEARTBEAT_MS = 60_000
/** How long input or speaking counts as recent in an activity heartbeat. */
export const ACTIVITY_RECENT_MS = 300_000

const DEFAULT_FEATURES: FeatureFlags = {
  gifs: true,
  boards: true,
  voice: true,
  video: true,
  screenShare: true,
  communityCreation: true,
  recording: false,
  cinema: false,
  arena: false,
}

const DEFAULT_ECONOMY: EconomyFlags = { heartbeat: false, audience: 'none', market: false }

const useConfigStore = create<PlatformConfig>()(() => ({
  announcement: null,
  features: DEFAULT_FEATURES,
  economy: DEFAULT_ECONOMY,
}))

/** A group that the patch carries is complete: a switch missing from it returns to its default. */
export function applyPlatformConfig(patch: PlatformConfigPatch): void {
  useConfigStore.setState((current) => ({
    announcement: patch.announcement === undefined ? current.announcement : patch.announcement,
    features: patch.features ? { ...DEFAULT_FEATURES, ...patch.features } : current.features,
    economy: patch.economy ? { ...DEFAULT_ECONOMY, ...patch.economy } : current.economy,
  }))
}

let fetching: Promise<void> | null = null

/** Reads the public configuration again, until there is an answer. Never rejects; the known values stay meanwhile. */
export function fetchPlatformConfig(): Promise<void> {
  fetching ??= refreshPlatformConfig().finally(() => {
    fetching = null
  })
  return fetching
}

async function refreshPlatformConfig(): Promise<void> {
  for (let failures = 1; ; failures++) {
    const before = getPlatformConfig()
    // Offline, or a proxy's page in place of JSON.
    const document = await readPublicConfig<PlatformConfigPatch>().catch(() => null)
    if (!document) {
      await new Promise((resolve) => setTimeout(resolve, retryPause(failures)))
    } else if (getPlatformConfig() === before) {
      return applyPlatformConfig({
        announcement: document.announcement ?? null,
        features: document.features ?? {},
        economy: document.economy ?? {},
      })
    }
    // Otherwise the operators have switched something meanwhile, and the answer may be from before.
  }
}

export function getPlatformConfig(): PlatformConfig {
  return useConfigStore.getState()
}

export function usePlatformConfig<T>(selector: (config: PlatformConfig) => T): T {
  return useConfigStore(selector)
}

export function economyVisibleFor(economy: EconomyFlags, isStaff: boolean): boolean {
  return economy.audience === 'everyone' || (economy.audience === 'staff' && isStaff)
}

export function useEconomyVisible(): boolean {
  const isStaff = useGatewayStore((state) => Boolean(state.me?.staffRole))
  return usePlatformConfig((config) => economyVisibleFor(config.economy, isStaff))
}

/** The market is never offered inside the phone app, whose store forbids it. */
export function useMarketEnabled(): boolean {
  const isVisible = useEconomyVisible()
  const isOpen = usePlatformConfig((config) => config.economy.market)
  return isVisible && isOpen && !isPhoneApp
}

/**
 * Until the public configuration is loaded, all switches are off. This tells the pages that depend on a switch whether
 * it is really off.
 */
export function useAnsweredSwitch(isOn: boolean): 'on' | 'off' | 'unknown' {
  const [isAnswered, setIsAnswered] = useState(isOn)
  useEffect(() => {
    if (isAnswered) return
    let isShown = true
    void fetchPlatformConfig().then(() => isShown && setIsAnswered(true))
    return () => {
      isShown = false
    }
  }, [isAnswered])
  if (isOn) return 'on'
  return isAnswered ? 'off' : 'unknown'
}

/** The identity of an announcement comes from its text, so that a changed one is shown after the old one was hidden. */
export function announcementKey({ tone, message }: PlatformAnnouncement): string {
  return `${tone}:${message.tr}:${message.en}`
}

export function readHiddenAnnouncement(): string | null {
  try {
    return sessionStorage.getItem(HIDDEN_ANNOUNCEMENT_KEY)
  } catch {
    return null
  }
}

/** Keeps this announcement hidden in this browser tab. */
export function hideAnnouncement(announcement: PlatformAnnouncement): void {
  try {
    sessionStorage.setItem(HIDDEN_ANNOUNCEMENT_KEY, announcementKey(announcement))
  } catch {
    // Without storage it shows again after a reload.
  }
}
