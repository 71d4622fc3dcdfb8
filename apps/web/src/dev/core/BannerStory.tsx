/*
 * Shows three fixed banners: a warning and an accent one, each with a button in its `action` slot,
 * and a danger one without. The buttons have no handlers, so pressing them changes nothing here.
 */
import { Banner, Button } from '@kelva/ui'

export function BannerStory() {
  return (
    <div className="qv-stage col stretch">
      <Banner
        tone="warning"
        icon="refresh"
        action={
          <Button size="sm" variant="secondary">
            Yeniden bağlan
          </Button>
        }
      >
        Bağlantı koptu — yeniden bağlanılıyor…
      </Banner>
      <Banner tone="accent" icon="arrow-down" action={<Button size="sm">Şimdiye atla</Button>}>
        12 yeni mesaj
      </Banner>
      <Banner tone="danger" icon="lock">
        Bu kanalda mesaj gönderme iznin yok.
      </Banner>
    </div>
  )
}
