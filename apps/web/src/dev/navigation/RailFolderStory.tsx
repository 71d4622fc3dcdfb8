/*
 * Shows a rail folder in six captioned states. Five are fixed through their props; the one
 * captioned "Açık" holds its open state here and has rail items as children.
 */
import { RailFolder, RailItem } from '@kelva/ui'
import { useState } from 'react'
import { sampleCommunity, withNews } from '../sample/communities'
import { RailCell } from './RailCell'

/**
 * Array map passes the index as a second argument, so an optional second parameter added to
 * sampleCommunity would silently receive it.
 */
const GAMES = ['game-lab', 'pixel-world', 'gece-ekibi'].map(sampleCommunity)
const CLUBS = ['film-kulubu', 'yazilim-kulubu'].map(sampleCommunity)

/** How far the hover card reaches over its folder. */
const PREVIEW_PX = 56

export function RailFolderStory() {
  // Starts open, so the items inside are visible at once; a toggle flips the value.
  const [open, setOpen] = useState(true)
  // The padding leaves 56 px above the folders for the card of the last cell, which would
  // otherwise reach out of the stage.
  return (
    <div className="qv-stage on-base" style={{ paddingTop: PREVIEW_PX }}>
      <RailCell caption="Kapalı">
        <RailFolder name="Oyun" communities={GAMES} />
      </RailCell>
      <RailCell caption="Okunmamış">
        <RailFolder name="Kulüpler" color="role-mint" communities={CLUBS} unread />
      </RailCell>
      <RailCell caption="Bahsedilme">
        <RailFolder name="Oyun" color="role-amber" communities={GAMES} mentions={3} voice />
      </RailCell>
      <RailCell caption="Aktif">
        <RailFolder name="Kulüpler" color="role-rose" communities={CLUBS} active />
      </RailCell>
      <RailCell caption="Açık">
        <RailFolder name="Oyun" color="role-blue" communities={GAMES} open={open} onToggle={() => setOpen(!open)}>
          {GAMES.map((community) => (
            <RailItem key={community.id} {...withNews(community)} showPreview={false} />
          ))}
        </RailFolder>
      </RailCell>
      <RailCell caption="Önizleme">
        <RailFolder name="Kulüpler" communities={CLUBS} preview />
      </RailCell>
    </div>
  )
}
