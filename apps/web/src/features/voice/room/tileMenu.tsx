/** The menu of a tile. Its entries are created when the menu opens. */

import type { Snowflake, VoiceState } from '@kelva/contract/records'
import type { MenuEntry } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import type { TFunction } from 'i18next'
import { toggleFullscreen } from '../../../core/frame/fullscreen'
import { canShow } from '../../../core/frame/shellModules'
import { toggleProfilePopover } from '../../../core/frame/shellStores'
import { hasPage } from '../../../core/routes/pages'
import { selectMedia, useVoiceSessionStore } from '../../../core/voice/session'
import { voiceVolumeItems } from '../../../shell/menus/voiceVolumeItems'
import type { useAction } from '../../../shell/parts/useAction'
import { stopStream, watchStream } from '../runtime'
import { type StageAction, stageAction } from './api'
import type { TileEntry } from './tileList'

const VOICE_SETTINGS = '/settings/voice'

interface TileMenuContext {
  kind: TileEntry['kind']
  state: VoiceState
  person: PersonView
  me: boolean
  communityId: Snowflake | null
  stageModerator: boolean
  element: Element | null
  /** Translates the `voice` texts. */
  t: TFunction
  /** Runs a request for the tile's person. */
  run: ReturnType<typeof useAction>['run']
  navigate: (path: string) => unknown
}

export function tileMenuItems(context: TileMenuContext): MenuEntry[] {
  const { kind, state, me, t, element } = context
  const session = useVoiceSessionStore.getState()
  const fullscreen: MenuEntry = {
    id: 'fs',
    icon: 'fullscreen',
    label: t('stream.fullscreen'),
    onSelect: () => void toggleFullscreen(element),
  }
  if (kind === 'user') return personItems(context, selectMedia(state.userId)(session).camera && fullscreen)
  return [
    !me &&
      (session.watching === state.userId
        ? { id: 'unwatch', icon: 'close', label: t('stream.stopWatching'), onSelect: stopStream }
        : { id: 'watch', icon: 'eye', label: t('stream.watch'), onSelect: () => watchStream(state.userId) }),
    fullscreen,
  ]
}

function personItems(context: TileMenuContext, fullscreen: MenuEntry): MenuEntry[] {
  const { state, person, me, communityId, element, t, navigate } = context
  const { userId } = state
  return [
    ...(me
      ? []
      : ([...voiceVolumeItems(userId, person.name, (key, values) => t(`tile.${key}`, values)), '-'] as const)),
    fullscreen,
    canShow('profile') && {
      id: 'profile',
      icon: 'profile',
      label: t('tile.profile'),
      onSelect: () => toggleProfilePopover(userId, element, communityId, 'left'),
    },
    me &&
      hasPage(VOICE_SETTINGS) && {
        id: 'settings',
        icon: 'settings',
        label: t('tile.settings'),
        onSelect: () => navigate(VOICE_SETTINGS),
      },
    ...stageItems(context),
  ]
}

function stageItems({ state, communityId, stageModerator, t, run }: TileMenuContext): MenuEntry[] {
  if (!stageModerator || !communityId) return []
  // The room shows the result.
  const act = (action: StageAction) => () => void run(() => stageAction(action, state.channelId, state.userId))
  return [
    '-',
    state.suppress
      ? { id: 'speaker', icon: 'mic', label: t('stage.invite'), onSelect: act('invite') }
      : { id: 'audience', icon: 'members', label: t('stage.moveToAudience'), onSelect: act('audience') },
  ]
}
