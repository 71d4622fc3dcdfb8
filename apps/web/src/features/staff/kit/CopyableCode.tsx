import { IconButton, useToast } from '@kelva/ui'
import { copyText } from '../../../core/host/clipboard'
import './copyableCode.css'

interface CopyableCodeProps {
  code: string
  /** The button's name, and the notices after a click. */
  texts: { copy: string; copied: string; failed: string }
}

/** A text to be copied, such as an address or a number. */
export function CopyableCode({ code, texts }: CopyableCodeProps) {
  const { toast } = useToast()
  async function copy() {
    const isCopied = await copyText(code)
    toast({
      id: 'staff-copied',
      tone: isCopied ? 'success' : 'error',
      title: isCopied ? texts.copied : texts.failed,
    })
  }
  return (
    <span className="staff-copyable">
      <code>{code}</code>
      <IconButton icon="copy" size="sm" label={texts.copy} onClick={copy} />
    </span>
  )
}
