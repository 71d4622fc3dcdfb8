import { EPIN_STOCK_TEXT_MAX } from '@kelva/contract/market'
import type { StaffMarketItem } from '@kelva/contract/staff/market'
import { Banner, Button, TextArea, useToast } from '@kelva/ui'
import { type ChangeEvent, useMemo, useRef, useState } from 'react'
import { ReasonConfirmDialog, useStaffI18n } from '../../kit'
import { importCodes } from '../api'
import { countLines, readCodes } from './codeText'
import { useStockWrite } from './useStockWrite'
import '../staffMarket.css'

/** A character takes at most three bytes in such a file, so a larger file is too long in any case. */
const FILE_MAX = 3 * EPIN_STOCK_TEXT_MAX

interface CodeImportDialogProps {
  item: StaffMarketItem
  onClose: () => void
}

/** Imports codes. They are as valuable as money: they exist only in this dialog, and are sent once. */
export function CodeImportDialog({ item, onClose }: CodeImportDialogProps) {
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const write = useStockWrite(item.id)
  const input = useRef<HTMLInputElement>(null)
  /** Numbers the choices: a later file or typed text replaces a file that is still being read. */
  const choice = useRef(0)
  const [text, setText] = useState('')
  const [file, setFile] = useState<{ name: string; isTooLong: boolean } | null>(null)
  const lines = useMemo(() => countLines(text), [text])
  const isTooLong = file?.isTooLong || text.length > EPIN_STOCK_TEXT_MAX

  async function read({ target }: ChangeEvent<HTMLInputElement>) {
    const [picked] = target.files ?? []
    // So that the same file can be chosen again.
    target.value = ''
    if (!picked) return
    choice.current += 1
    const own = choice.current
    if (picked.size > FILE_MAX) {
      setText('')
      setFile({ name: picked.name, isTooLong: true })
      return
    }
    try {
      const codes = await readCodes(picked)
      if (own !== choice.current) return
      setText(codes)
      setFile({ name: picked.name, isTooLong: false })
    } catch {
      // An unreadable file leaves the codes as they were.
    }
  }

  async function confirm(reason: string) {
    const { added, duplicates, invalid } = await write(() => importCodes(item.id, text, reason))
    setText('')
    toast({
      tone: added > 0 ? 'success' : 'neutral',
      title: t('market.games.imported', { added, duplicates, invalid }),
    })
  }

  return (
    <ReasonConfirmDialog
      title={t('market.games.importTitle', { name: item.name.tr })}
      description={t('market.games.importLead')}
      confirmLabel={t('market.games.importConfirm', { value: lines })}
      canConfirm={lines > 0 && !isTooLong}
      onConfirm={confirm}
      onClose={onClose}
    >
      <TextArea
        label={t('market.games.paste')}
        help={file && !file.isTooLong ? t('market.games.fromFile', { name: file.name }) : t('market.games.pasteHelp')}
        value={text}
        rows={8}
        autoComplete="off"
        spellCheck={false}
        onChange={({ target }) => {
          choice.current += 1
          setText(target.value)
          setFile(null)
        }}
      />
      <span className="staff-cell">
        <Button size="sm" variant="secondary" icon="file" onClick={() => input.current?.click()}>
          {t('market.games.pickFile')}
        </Button>
        <span className="qv-t-caption qv-c-3">{t('market.games.lines', { value: lines })}</span>
        <input
          ref={input}
          type="file"
          hidden
          accept=".csv,.txt,text/csv,text/plain"
          aria-label={t('market.games.pickFile')}
          onChange={(event) => void read(event)}
        />
      </span>
      {isTooLong && (
        <Banner tone="danger" icon="warning">
          {t('market.games.tooLong')}
        </Banner>
      )}
    </ReasonConfirmDialog>
  )
}
