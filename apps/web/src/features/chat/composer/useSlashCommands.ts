/*
 * Decides which slash commands a conversation offers and carries out those that are not messages.
 * The offer follows from the user's permissions in the community and from the caller's flags.
 * `run` takes a parsed command, empties the box and then hands over to a dialog, the poll or GIF
 * callback, or the nickname request; only the last can fail later and put the text back.
 */
import { hasPermission, PERMISSION_FLAGS } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useMemo } from 'react'
import { openModal } from '../../../core/frame/shellStores'
import type { ComposerDraft } from '../../../core/messages/drafts'
import { selectCommunityPermissions } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { changeOwnNickname } from './api'
import { SLASH_COMMANDS, type SlashCommand, type SlashCommandName } from './slashCommands'

interface SlashCommandOptions {
  channelId: Snowflake
  communityId: Snowflake | undefined
  mayCreatePolls: boolean
  gifEnabled: boolean
  emptyBox: () => void
  /** Puts the text of a failed command back. */
  restore: (draft: ComposerDraft) => void
  openPoll: (question: string) => void
  openGifs: (query: string) => void
}

/** The commands of a conversation, and what they do beyond sending a message. */
export function useSlashCommands(options: SlashCommandOptions) {
  const { channelId, communityId, mayCreatePolls, gifEnabled } = options
  const { t } = useI18nNamespace('chat')
  const { toast } = useToast()
  // Without a community no permission bit is set, which leaves out the commands that need one.
  const mask = useGatewayStore((state) => (communityId ? selectCommunityPermissions(state, communityId) : 0n))

  const available = useMemo(() => {
    const may = (name: 'CHANGE_NICKNAME' | 'MANAGE_NICKNAMES' | 'CREATE_INVITE') =>
      hasPermission(mask, PERMISSION_FLAGS[name])
    const conditions: Partial<Record<SlashCommandName, boolean>> = {
      nick: may('CHANGE_NICKNAME') || may('MANAGE_NICKNAMES'),
      davet: may('CREATE_INVITE'),
      anket: mayCreatePolls,
      gif: gifEnabled,
    }
    // A command without an entry in `conditions` is offered everywhere; `??` keeps an explicit
    // false.
    return SLASH_COMMANDS.filter((command) => conditions[command] ?? true)
  }, [mask, mayCreatePolls, gifEnabled])

  async function changeNickname(nickname: string | null, written: ComposerDraft) {
    try {
      // The id is asserted and not checked, so this needs a conversation inside a community.
      await changeOwnNickname(communityId!, nickname)
      toast({
        id: 'nickname',
        tone: 'success',
        title: nickname ? t('commands.nickDone', { name: nickname }) : t('commands.nickReset'),
      })
    } catch (error) {
      // The box was emptied before the request began, so `written` is the only copy of the command
      // left here.
      options.restore(written)
      toast({ id: 'nickname', tone: 'error', title: actionErrorText(error, t('send.failed')) })
    }
  }

  return {
    available,
    run(command: Exclude<SlashCommand, { kind: 'send' }>, written: ComposerDraft) {
      // An unknown command returns before the box is emptied, so a typing mistake can be corrected
      // in place.
      if (command.kind === 'unknown') {
        toast({ tone: 'warning', title: t('commands.unknown') })
        return
      }
      options.emptyBox()
      // Not awaited: changeNickname catches the errors of its request and reports them itself.
      if (command.kind === 'nick') void changeNickname(command.nickname, written)
      else if (command.kind === 'invite') openModal({ kind: 'invite', communityId: communityId!, channelId })
      else if (command.kind === 'poll') options.openPoll(command.question)
      else options.openGifs(command.query)
    },
  }
}
