import { LIMITS } from '@kelva/contract/limits'
import type { MessageRecord } from '@kelva/contract/records'
import { isComposing, useWidthChange } from '@kelva/ui'
import { type KeyboardEvent, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { knownNames } from '../../../core/markup/knownText'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { applyMentionMap, contentToDraft } from '../composer/mentionMap'
import { useMarkdownEnv } from '../markdown/markdownEnv'
import { useChatActions } from '../view/chatActions'
import { type EditDraft, editDraftOf, editorHasOpened, editorOpening, forgetEdit, keepEdit } from './editDrafts'

/** The author's unfinished text. A newly opened editor ignores a draft that was made for an older text. */
function draftOf(message: MessageRecord): EditDraft | null {
  const { id, content } = message
  const draft = editDraftOf(id)
  if (!draft || !editorOpening(id)) return draft
  const isCurrent = draft.from === content || contentOf(draft) === content
  if (!isCurrent) forgetEdit(message)
  return isCurrent ? draft : null
}

const contentOf = ({ text, map }: Pick<EditDraft, 'text' | 'map'>) => applyMentionMap(text.trim(), map)

/** The text of a message while its author changes it. */
export function MessageEditBox({ message }: { message: MessageRecord }) {
  const { t } = useI18nNamespace('chat')
  const actions = useChatActions()
  const { communityId } = useMarkdownEnv()
  const area = useRef<HTMLTextAreaElement>(null)
  const { isBusy, run } = useOneAtATime()
  const [typed, setTyped] = useState(() => draftOf(message))
  // Until something is typed, the box follows what other devices make of the message.
  const draft = useMemo(
    () => typed ?? contentToDraft(message.content, knownNames(communityId)),
    [typed, message.content, communityId],
  )

  useLayoutEffect(() => {
    const box = area.current
    const opening = editorOpening(message.id)
    // Scrolled back into view, the box must not take the focus from elsewhere.
    if (!box || !opening) return
    editorHasOpened()
    if (opening === 'return') {
      // Nothing is left to be written: it was changed on another device, or the change is on its way.
      if (!typed || contentOf(typed) === message.content) actions.edit(null)
      return
    }
    if (typed) keepEdit(message, typed)
    box.focus({ preventScroll: true })
    box.setSelectionRange(box.value.length, box.value.length)
  })

  function fitHeight() {
    const box = area.current
    if (!box) return
    box.style.height = 'auto'
    box.style.height = `${box.scrollHeight + 2}px`
  }
  useWidthChange(area, fitHeight)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the height follows the text
  useLayoutEffect(fitHeight, [draft.text])

  function write(text: string) {
    const next = { text, map: draft.map, from: typed?.from ?? message.content }
    keepEdit(message, next)
    setTyped(next)
  }

  function close() {
    forgetEdit(message)
    actions.edit(null)
  }

  async function save() {
    // The message shows the new text already, so a second press would count as the end of the edit.
    if (isBusy) return
    const content = contentOf(draft)
    if (!content && message.attachments.length === 0) return void actions.remove(message, false)
    if (content === message.content) return close()
    if (!(await run(() => actions.saveEdit(message, content)))) return
    forgetEdit(message)
    // The writer may have opened the editor of another message, which stays open.
    if (area.current) actions.edit(null)
  }

  function onKeyDown(event: KeyboardEvent) {
    if (isComposing(event)) return
    if (event.key === 'Escape') close()
    else if (event.key === 'Enter' && !event.shiftKey) void save()
    else return
    event.preventDefault()
    event.stopPropagation()
  }

  return (
    <div className="chat-edit">
      <textarea
        ref={area}
        rows={1}
        maxLength={LIMITS.messageLength}
        aria-label={t('edit.label')}
        value={draft.text}
        // A disabled box would lose the focus, also when the text is refused.
        readOnly={isBusy}
        onChange={(event) => write(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
      <p className="chat-edit-hint">
        {t('edit.hintEsc')}{' '}
        <button type="button" className="qv-link" onClick={close}>
          {t('edit.cancel')}
        </button>
        {' · '}
        {t('edit.hintEnter')}{' '}
        <button type="button" className="qv-link" onClick={() => void save()}>
          {t('edit.save')}
        </button>
      </p>
    </div>
  )
}
