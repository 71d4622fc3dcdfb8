/*
 * Shows `Badge` in its tones, with and without an icon, followed by role badges, a normal and a
 * quiet `Count` and the `Verified` mark. Everything is fixed, with no state.
 */
import { Badge, Count, Verified } from '@kelva/ui'
import '../layout.css'

/**
 * Pairs of role key and shown name. `as const` keeps the keys as literal types instead of plain
 * strings. The key is also the React key, so it must not repeat.
 */
const ROLES = [
  ['role-violet', 'Yönetici'],
  ['role-mint', 'Moderatör'],
  ['role-amber', 'Erken Üye'],
  ['role-rose', 'İçerik Üreticisi'],
] as const

export function BadgeStory() {
  return (
    <div className="qv-stage col">
      <div className="story-row" style={{ gap: 8 }}>
        <Badge>Mod</Badge>
        <Badge tone="accent">Yönetici</Badge>
        <Badge tone="live">CANLI</Badge>
        <Badge tone="bot" icon="check">
          BOT
        </Badge>
        <Badge tone="success" icon="check">
          Uçtan uca şifreli
        </Badge>
        <Badge tone="warning" icon="clock">
          Yavaş mod
        </Badge>
        <Badge tone="danger">Raporlandı</Badge>
        <Badge tone="outline">Yeni</Badge>
      </div>
      <div className="story-row" style={{ gap: 8 }}>
        {ROLES.map(([role, name]) => (
          <Badge key={role} tone="role" role={role}>
            {name}
          </Badge>
        ))}
        <Count>3</Count>
        <Count quiet>12</Count>
        <Verified />
      </div>
    </div>
  )
}
