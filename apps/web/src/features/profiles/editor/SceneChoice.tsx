/*
 * Offers each scene as a radio button with its drawing; the choice is not stored here but read
 * back from `banner`.
 */
import { SCENE_KINDS, Scene, type SceneKind } from '@kelva/ui'
import type { ImageRef } from '@kelva/ui/views'
import { useI18nNamespace } from '../../../core/texts/i18n'

/**
 * One seed for all, so the drawings differ by kind alone.
 */
const SEED = 3

interface SceneChoiceProps {
  /** The present banner. */
  banner: ImageRef
  onChoose: (scene: SceneKind) => void
}

/** Drawn banners for people without a picture. */
export function SceneChoice({ banner, onChoose }: SceneChoiceProps) {
  const { t } = useI18nNamespace('profile')
  // A picture takes precedence: while `banner.src` is set, no scene is checked, even if `art`
  // names one.
  return (
    <fieldset className="prof-scenes">
      <legend className="qv-t-label">{t('scenes.label')}</legend>
      <div>
        {SCENE_KINDS.map((scene) => (
          <label key={scene}>
            <input
              type="radio"
              name="profile-scene"
              aria-label={t(`scenes.${scene}`)}
              checked={!banner.src && banner.art === scene}
              onChange={() => onChoose(scene)}
            />
            <Scene kind={scene} seed={SEED} />
            <span aria-hidden="true">{t(`scenes.${scene}`)}</span>
          </label>
        ))}
      </div>
      <p className="qv-t-caption qv-c-3">{t('scenes.help')}</p>
    </fieldset>
  )
}
