/** The arrangement of the tiles around a focused one, as chosen on this device. */

const LAYOUT_KEY = 'kelva.voice.layout'

const ROOM_LAYOUTS = ['grid', 'sidebar', 'filmstrip'] as const
export type RoomLayout = (typeof ROOM_LAYOUTS)[number]

export function readRoomLayout(): RoomLayout {
  try {
    const stored = localStorage.getItem(LAYOUT_KEY)
    return ROOM_LAYOUTS.find((layout) => layout === stored) ?? 'grid'
  } catch {
    return 'grid'
  }
}

export function saveRoomLayout(layout: RoomLayout): void {
  try {
    localStorage.setItem(LAYOUT_KEY, layout)
  } catch {
    // Without storage the choice lasts as long as the page.
  }
}
