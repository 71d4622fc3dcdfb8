/*
 * Shows the rows of an action sheet inside a preview, with no state and no handlers on the
 * entries.
 */
import { ActionSheetRows, type MenuEntry, SheetPreview } from '@kelva/ui'

/**
 * The first entry nests its items and lays them out in a row; '-' separates the deletion from the
 * rest. The escape after the heart is the variation selector that asks for the coloured emoji.
 */
const ENTRIES: MenuEntry[] = [
  {
    label: 'Tepki ekle',
    sheetLayout: 'row',
    items: [
      { label: '👍' },
      { label: '❤\uFE0F' },
      { label: '😂' },
      { label: '🎉' },
      { label: 'Diğer tepkiler', icon: 'reaction' },
    ],
  },
  { label: 'Yanıtla', icon: 'reply' },
  { label: 'Akış oluştur', icon: 'thread' },
  { label: 'Düzenle', icon: 'edit' },
  { label: 'Metni kopyala', icon: 'copy' },
  '-',
  { label: 'Mesajı sil', icon: 'delete', danger: true },
]

export function ActionSheetStory() {
  return (
    <div className="qv-stage qv-actionsheet">
      <SheetPreview title="Mesaj işlemleri">
        <div role="group" aria-label="Mesaj işlemleri">
          <ActionSheetRows entries={ENTRIES} />
        </div>
      </SheetPreview>
    </div>
  )
}
