/*
 * Lets the user switch game detection on or off and keep a list of further games by name. The
 * switch and the list come from the settings prop, so the only state held here is the text being
 * typed, and changes go out through useChangeDesktopPrefs. The running game comes from the host's
 * store instead, and is shown only while detection is on. Removing a game filters the list by
 * name, which is also the React key, so the names have to stay unique.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { UserSettings } from '@kelva/contract/userSettings'
import { Banner, Button, Chip, Input } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { SettingsBlock, SwitchRow } from '../settingsKit'
import { useDesktopGame } from './hostState'
import { useChangeDesktopPrefs } from './useDesktopPrefs'

export function GamesBlock({ settings }: { settings: UserSettings }) {
  const { t } = useTranslation('settings')
  const { t: tDesktop } = useTranslation('desktop')
  const navigate = useNavigate()
  const change = useChangeDesktopPrefs()
  const game = useDesktopGame((state) => state.game)
  const [name, setName] = useState('')
  const { gameDetection, manualGames } = settings.desktop
  const added = name.trim()
  // A listed name is tested first, so it gets the duplicate note even when the list is full. With
  // a full list, an empty field yields an empty string and no note, while a new name yields the
  // note with the limit.
  const refusal = manualGames.includes(added)
    ? tDesktop('games.listed')
    : added && manualGames.length >= LIMITS.addedGames && tDesktop('games.full', { max: LIMITS.addedGames })

  function add(event: FormEvent) {
    event.preventDefault()
    // The button is disabled only for an empty name, so a refused one can still be submitted. It
    // stops here, and its text stays in the field to be corrected.
    if (!added || refusal) return
    change({ manualGames: [...manualGames, added] })
    setName('')
  }

  return (
    <SettingsBlock id="desktop-games" title={t('desktop.gamesTitle')} description={t('desktop.gamesHelp')}>
      <SwitchRow
        label={t('desktop.gameDetection')}
        checked={gameDetection}
        onChange={(wanted) => change({ gameDetection: wanted })}
      />
      {gameDetection && (
        <p role="status" className="desk-note">
          {game ? tDesktop('games.detected', { game: game.name }) : tDesktop('games.none')}
        </p>
      )}
      {!settings.privacy.showActivity && (
        <Banner
          icon="eye"
          live="off"
          action={
            <Button
              variant="secondary"
              size="sm"
              onClick={() => navigate('/settings/privacy#us-visibility', { replace: true })}
            >
              {tDesktop('games.privacy')}
            </Button>
          }
        >
          {tDesktop('games.hidden')}
        </Banner>
      )}
      <form className="desk-add" onSubmit={add}>
        <Input
          label={t('desktop.addGame')}
          value={name}
          maxLength={LIMITS.gameNameLength}
          onChange={(event) => setName(event.target.value)}
        />
        <Button type="submit" variant="secondary" disabled={!added}>
          {t('desktop.add')}
        </Button>
      </form>
      {refusal && (
        <p role="status" className="desk-note">
          {refusal}
        </p>
      )}
      {manualGames.length > 0 && (
        <fieldset className="desk-games" aria-label={t('desktop.gamesTitle')}>
          {manualGames.map((entry) => (
            <Chip
              key={entry}
              aria-label={t('desktop.removeGame', { game: entry })}
              onRemove={() => change({ manualGames: manualGames.filter((other) => other !== entry) })}
            >
              {entry}
            </Chip>
          ))}
        </fieldset>
      )}
    </SettingsBlock>
  )
}
