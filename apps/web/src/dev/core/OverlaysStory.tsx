/*
 * Puts a live trigger for each layer on one stage: tooltip, menu, context menu, popover, modal,
 * confirm dialog and toast. The modal and the confirm dialog are controlled by two booleans held
 * here, while the menus and the popover get no open state from this story. Deleting takes three
 * steps: the menu entry sets `deleting`, the dialog asks, and its confirmation shows a toast. No
 * data changes.
 */
import {
  Button,
  ConfirmDialog,
  ContextMenu,
  IconButton,
  Input,
  Menu,
  type MenuEntry,
  Modal,
  ResponsivePopover,
  Tooltip,
  useToast,
} from '@kelva/ui'
import { useState } from 'react'
import '@kelva/ui/components/Card/Card.css'

/**
 * Entries with a label only, used as the submenu of the mute entry.
 */
const MUTE_TIMES: MenuEntry[] = ['15 dakika', '1 saat', '8 saat', '24 saat', 'Ben açana kadar'].map((label) => ({
  label,
}))
const MESSAGE_MENU: MenuEntry[] = [
  { label: 'Yanıtla', icon: 'reply' },
  { label: 'Metni kopyala', icon: 'copy' },
]

/** Every layer of the kit, so that each can be opened. */
export function OverlaysStory() {
  const { toast } = useToast()
  // The footer buttons of the modal are plain buttons, so each must set this to false itself;
  // other ways of closing arrive through `onOpenChange`.
  const [creating, setCreating] = useState(false)
  // `onConfirm` only shows a toast and leaves this value alone, so closing after a confirmation is
  // up to the dialog, through `onOpenChange`.
  const [deleting, setDeleting] = useState(false)

  // Built inside the component because its entries call `toast` and `setDeleting`. The other two
  // menus need neither and stay outside as constants.
  const channelMenu: MenuEntry[] = [
    {
      label: 'Okundu olarak işaretle',
      icon: 'check',
      onSelect: () => toast({ title: 'Okundu olarak işaretlendi' }),
    },
    { label: 'Sessize al', icon: 'bell-off', items: MUTE_TIMES },
    { label: 'Davet et', icon: 'invite' },
    '-',
    { label: 'Uygulamalar', icon: 'apps', disabled: true, hint: 'Yakında' },
    { label: 'Kanalı sil', icon: 'delete', danger: true, onSelect: () => setDeleting(true) },
  ]

  return (
    <div className="qv-stage">
      <Tooltip content="Mikrofonu kapat" keys={['Ctrl', 'Shift', 'M']}>
        <IconButton icon="mic" label="Mikrofon" nativeTitle={false} />
      </Tooltip>
      <Menu label="Kanal menüsü" items={channelMenu}>
        <Button variant="secondary" iconRight="chevron-down">
          Menü
        </Button>
      </Menu>
      <ContextMenu items={MESSAGE_MENU}>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard's menu key opens its menu */}
        <div className="qv-card story-pad" tabIndex={0}>
          Sağ tıkla
        </div>
      </ContextMenu>
      <ResponsivePopover label="Örnek açılır panel" trigger={<Button variant="secondary">Açılır panel</Button>}>
        <div className="story-pad" style={{ width: 240 }}>
          Açılır paneller bg-float yüzeyini ve shadow-float gölgesini kullanır.
        </div>
      </ResponsivePopover>
      <Button onClick={() => setCreating(true)}>Modal aç</Button>

      <Modal
        open={creating}
        onOpenChange={setCreating}
        title="Kanal oluştur"
        description="Metin, ses veya forum kanalı ekle."
        footer={
          <>
            <Button variant="ghost" onClick={() => setCreating(false)}>
              Vazgeç
            </Button>
            <Button onClick={() => setCreating(false)}>Kanal oluştur</Button>
          </>
        }
      >
        <Input label="Kanal adı" placeholder="yeni-kanal" icon="text-channel" />
      </Modal>
      <ConfirmDialog
        open={deleting}
        onOpenChange={setDeleting}
        title="#öneriler silinsin mi?"
        description="Bu işlem geri alınamaz. Kanaldaki tüm mesajlar silinir."
        confirmLabel="Kanalı sil"
        destructive
        onConfirm={() => void toast({ tone: 'success', title: 'Kanal silindi' })}
      />
    </div>
  )
}
