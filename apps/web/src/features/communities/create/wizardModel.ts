/** The rules of the wizard that creates a community. */

import { CreateCommunityRequest } from '@kelva/contract/communityRequests'
import { LIMITS } from '@kelva/contract/limits'
import type { Community, Snowflake } from '@kelva/contract/records'
import type { CommunityPurpose, CommunityTemplateKind } from '@kelva/contract/tables'
import type { IconName } from '@kelva/ui'
import type { MouseEvent } from 'react'

/** The numbered steps; start, joining and the finished community have no number. */
export const WIZARD_STEPS = ['purpose', 'identity', 'template', 'channels'] as const
export type NumberedStep = (typeof WIZARD_STEPS)[number]
export type WizardStep = NumberedStep | 'start' | 'join' | 'ready'

export const isNumberedStep = (step: WizardStep): step is NumberedStep =>
  (WIZARD_STEPS as readonly WizardStep[]).includes(step)

/** The second click of a double click was meant for the step before. */
export const ONE_CLICK = { onClickCapture: (click: MouseEvent) => void (click.detail > 1 && click.stopPropagation()) }

/** The template that is proposed for each purpose. */
export const TEMPLATE_FOR_PURPOSE: Readonly<Record<CommunityPurpose, CommunityTemplateKind>> = {
  friends: 'general',
  gaming: 'gaming',
  creators: 'creators',
  community: 'general',
  study: 'study',
  professional: 'general',
}

export const PURPOSE_ICONS: Readonly<Record<CommunityPurpose, IconName>> = {
  friends: 'friends',
  gaming: 'gamepad',
  creators: 'sparkle',
  community: 'communities',
  study: 'edit',
  professional: 'globe',
}

/** The errors in a community's name and description, as text keys. */
export function validateIdentity(name: string, description: string): { name?: string; description?: string } {
  const { error } = CreateCommunityRequest.safeParse({ name, description: description || undefined })
  const isWrong = (field: string) => error?.issues.some(({ path }) => path[0] === field)
  return {
    ...(isWrong('name') && {
      name: name.trim().length < LIMITS.communityNameMin ? 'wizard.errors.nameShort' : 'wizard.errors.nameLong',
    }),
    ...(isWrong('description') && { description: 'wizard.errors.descriptionLong' }),
  }
}

/** The channel of a new community's first invite. */
export function readyInviteChannel({
  channels,
  systemChannelId,
}: Pick<Community, 'channels' | 'systemChannelId'>): Snowflake | null {
  const open = channels.filter(({ type }) => type !== 'CATEGORY')
  const chosen =
    open.find(({ id }) => id === systemChannelId) ??
    open.find(({ type }) => type === 'TEXT' || type === 'ANNOUNCEMENT') ??
    open[0]
  return chosen?.id ?? null
}
