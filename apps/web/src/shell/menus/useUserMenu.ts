/*
 * Gathers what a person's menu needs from hooks, such as translators, navigation, toasts and the
 * role toggle, and hands it to `userMenuItems` together with the realtime state. That state is
 * read with `getState()` when the returned function runs, so this read does not make the component
 * render again as the store changes.
 */
import type { Snowflake } from '@kelva/contract/records'
import { type MenuEntry, useToast } from '@kelva/ui'
import { useCallback } from 'react'
import { useNavigate } from 'react-router'
import { useSocialErrorText } from '../../core/people/conversations'
import { useGatewayStore } from '../../core/realtime/store'
import { useI18nNamespace } from '../../core/texts/i18n'
import { useToggleMemberRole } from './memberRoles'
import { type UserMenuOptions, userMenuItems } from './userMenu'

/** Returns the function that builds a person's menu. Call it when the menu opens: it shows things as they are then. */
export function useUserMenu(): (userId: Snowflake, options?: UserMenuOptions) => MenuEntry[] {
  const { t } = useI18nNamespace('social')
  const { t: communityText } = useI18nNamespace('community')
  const navigate = useNavigate()
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const toggleRole = useToggleMemberRole()
  // The options are spread first, so a caller cannot replace what the hook supplies.
  return useCallback(
    (userId, options = {}) =>
      userMenuItems(useGatewayStore.getState(), {
        ...options,
        userId,
        t,
        communityText,
        navigate,
        notify: (tone, title) => toast({ tone, title }),
        errorText,
        toggleRole,
      }),
    [t, communityText, navigate, toast, errorText, toggleRole],
  )
}
