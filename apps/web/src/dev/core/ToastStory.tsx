/*
 * Shows toasts in two ways. Three are drawn in place and stay, so that their tones and actions can
 * be compared; two buttons raise real ones through `useToast`, as an app would.
 */
import { Button, Toast, useToast } from '@kelva/ui'

export function ToastStory() {
  // Used only by the two buttons at the bottom; the toasts drawn above them don't pass through it.
  const { toast } = useToast()
  return (
    <div className="qv-stage col">
      <Toast tone="success" title="Rol güncellendi" sub="Moderatör · 3 üye" />
      <Toast
        tone="error"
        title="Yükleme başarısız"
        sub="Dosya 500 MB sınırını aşıyor."
        action={
          <Button size="sm" variant="secondary">
            Tekrar dene
          </Button>
        }
      />
      <Toast tone="info" icon="download" title="Güncelleme hazır" action={<Button size="sm">Yeniden başlat</Button>} />
      <div className="story-row">
        <Button size="sm" variant="secondary" onClick={() => toast({ tone: 'success', title: 'Kaydedildi' })}>
          Başarı bildirimi
        </Button>
        <Button
          size="sm"
          variant="secondary"
          onClick={() => toast({ tone: 'error', title: 'Mesaj gönderilemedi', sub: 'Bağlantını kontrol et.' })}
        >
          Hata bildirimi
        </Button>
      </div>
    </div>
  )
}
