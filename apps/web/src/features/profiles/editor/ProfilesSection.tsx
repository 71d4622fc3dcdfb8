/*
 * Puts the profile editor together: a live preview, the blocks for images, identity, accent, tags
 * and gallery, and a bar to save or reset. `ProfileEditor` calls `useProfileForm` once and hands
 * the result down, so the preview, the fields and the bar work on the same draft. Fields report
 * changes through `update`, pictures and scenes through the form's own methods, and saving happens
 * through the bar. The gallery manager is given no part of the form. The link to the connections
 * appears only if that page exists.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { User } from '@kelva/contract/records'
import { Input, TextArea } from '@kelva/ui'
import { Link } from 'react-router'
import { useSessionStore } from '../../../core/account/session'
import { hasPage } from '../../../core/routes/pages'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { UnsavedBar } from '../../../shell/parts/UnsavedBar'
import { SettingsBlock } from '../../../shell/settingsKit'
import { ProfileGalleryManager } from '../gallery/ProfileGalleryManager'
import { AccentPicker } from './AccentPicker'
import { ImageField } from './ImageField'
import { ProfilePreview } from './ProfilePreview'
import { SceneChoice } from './SceneChoice'
import { TagEditor } from './TagEditor'
import { type ProfileForm, useProfileForm } from './useProfileForm'
import './editor.css'

/** The editor of the user's own profile. */
export function ProfilesSection() {
  // Null without a signed-in user, in which case nothing is rendered; the editor below can
  // therefore rely on a user.
  const me = useSessionStore((state) => state.me)
  // The key is the user's id, so another account mounts a fresh editor and no draft is carried
  // over to it. Changes to the same user's record keep the editor, and with it the state of its
  // hooks.
  return (
    me && (
      <div className="prof-editor-frame">
        <ProfileEditor key={me.id} me={me} />
      </div>
    )
  )
}

function ProfileEditor({ me }: { me: User }) {
  const { t } = useI18nNamespace('profile')
  // Must stay the only call in this tree: state from a second call would be separate, and the
  // preview or the bar could then miss edits.
  const form = useProfileForm(me)
  // `update` takes just the changed fields, such as `{ tags }`. The text of a tag still being
  // typed is not among the values but in `form.newTag`, so it lives in the form instead of in
  // TagEditor.
  const { values, update } = form
  return (
    <div className="prof-editor">
      <ProfilePreview me={me} form={form} />
      <div className="prof-form">
        <SettingsBlock id="profile-images" title={t('sections.images')} description={t('sections.imagesHelp')}>
          <ImageField kind="avatar" me={me} form={form} />
          <ImageField kind="banner" me={me} form={form} />
          <SceneChoice banner={form.banner} onChoose={form.chooseScene} />
        </SettingsBlock>
        <SettingsBlock id="profile-identity" title={t('sections.identity')}>
          <IdentityFields me={me} form={form} />
        </SettingsBlock>
        <SettingsBlock id="profile-accent" title={t('sections.accent')} description={t('sections.accentHelp')}>
          <AccentPicker value={values.accentColor} onChange={(accentColor) => update({ accentColor })} />
        </SettingsBlock>
        <SettingsBlock
          id="profile-tags"
          title={t('sections.tags')}
          description={t('sections.tagsHelp', { max: LIMITS.profileTags })}
        >
          <TagEditor
            tags={values.tags}
            onChange={(tags) => update({ tags })}
            text={form.newTag}
            onTextChange={form.setNewTag}
          />
        </SettingsBlock>
        <SettingsBlock id="profile-gallery" title={t('sections.gallery')} description={t('sections.galleryHelp')}>
          <ProfileGalleryManager />
        </SettingsBlock>
        {hasPage('/settings/connections') && (
          <SettingsBlock
            id="profile-connections"
            title={t('sections.connections')}
            description={t('sections.connectionsHelp')}
            actions={
              <Link to="/settings/connections" className="qv-btn qv-btn--secondary qv-btn--sm">
                {t('sections.connectionsLink')}
              </Link>
            }
          />
        )}
        <UnsavedBar
          visible={form.isDirty}
          canSave={form.canSave}
          saving={form.isSaving}
          error={form.error}
          onSave={form.save}
          onReset={form.reset}
        />
      </div>
    </div>
  )
}

/**
 * The name, pronouns and bio as plain controlled fields. They pass on the text as typed, spaces
 * included; the preview trims the name and pronouns for itself. The lengths come from the shared
 * limits, and an error shows only while `problems` lists `displayName`.
 */
function IdentityFields({ me, form: { values, update, problems } }: { me: User; form: ProfileForm }) {
  const { t } = useI18nNamespace('profile')
  return (
    <>
      <Input
        label={t('fields.displayName')}
        maxLength={LIMITS.displayNameLength}
        autoComplete="off"
        value={values.displayName}
        onChange={(event) => update({ displayName: event.target.value })}
        help={t('fields.displayNameHelp', { username: me.username })}
        error={problems.includes('displayName') && t('fields.displayNameRequired')}
      />
      <Input
        label={t('fields.pronouns')}
        maxLength={LIMITS.pronounsLength}
        autoComplete="off"
        placeholder={t('fields.pronounsPlaceholder')}
        value={values.pronouns}
        onChange={(event) => update({ pronouns: event.target.value })}
      />
      <TextArea
        label={t('fields.bio')}
        rows={4}
        maxLength={LIMITS.bioLength}
        counter
        placeholder={t('fields.bioPlaceholder')}
        help={t('fields.bioHelp')}
        value={values.bio}
        onChange={(event) => update({ bio: event.target.value })}
      />
    </>
  )
}
