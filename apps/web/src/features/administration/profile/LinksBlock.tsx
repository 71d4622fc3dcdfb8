/*
 * Renders an editable list of links that the caller owns. Each edit, addition or removal builds a
 * new array and passes it to onChange, and the rows are drawn from the links that come back as
 * props. The one piece of state kept here is the position of the row added last, which decides
 * where the focus goes. Rows are checked again at each render, so an error shows while typing but
 * holds nothing back here.
 */
import type { CommunityLink } from '@kelva/contract/communities'
import { LIMITS } from '@kelva/contract/limits'
import { Button, IconButton, Input } from '@kelva/ui'
import { useState } from 'react'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsBlock } from '../../../shell/settingsKit'
import { checkCommunityLink } from './profileDraft'

/**
 * A fresh row has a problem from the start, since its empty label counts as 'required'. Rows can
 * share this object because an edit copies it.
 */
const NEW_LINK: CommunityLink = { label: '', url: 'https://' }

interface LinksBlockProps {
  links: CommunityLink[]
  onChange: (links: CommunityLink[]) => void
}

/** The community's links to other places. */
export function LinksBlock({ links, onChange }: LinksBlockProps) {
  const { t } = useCommunitySettingsI18n()
  const [added, setAdded] = useState<number>()
  return (
    <SettingsBlock
      id="profile-links"
      title={t('profile.linksTitle')}
      description={t('profile.linksHelp', { max: LIMITS.communityLinks })}
      actions={
        <Button
          size="sm"
          variant="secondary"
          icon="plus"
          disabled={links.length >= LIMITS.communityLinks}
          onClick={() => {
            // The new row gets the index that is now the length: with two links it is 2. The
            // inputs take the focus as they mount, so the index has to be known by then.
            setAdded(links.length)
            onChange([...links, NEW_LINK])
          }}
        >
          {t('profile.addLink')}
        </Button>
      }
    >
      {links.length === 0 && <p className="qv-t-sm qv-c-3 adm-no-links">{t('profile.noLinks')}</p>}
      {links.map((link, index) => {
        const problems = checkCommunityLink(link)
        // Copies both the array and the link, so the caller's objects stay as they were. The field
        // that is not in the edit keeps its value.
        const change = (edit: Partial<CommunityLink>) => onChange(links.with(index, { ...link, ...edit }))
        return (
          <div key={index} className="adm-link">
            <Input
              label={t('profile.linkLabel')}
              autoFocus={index === added}
              maxLength={LIMITS.linkLabelLength}
              autoComplete="off"
              value={link.label}
              onChange={(event) => change({ label: event.target.value })}
              error={problems.label && t(`profile.linkErrors.label_${problems.label}`)}
            />
            <Input
              label={t('profile.linkUrl')}
              inputMode="url"
              autoCapitalize="none"
              autoComplete="off"
              spellCheck={false}
              maxLength={LIMITS.linkLength}
              value={link.url}
              onChange={(event) => change({ url: event.target.value })}
              error={problems.url && t('profile.linkErrors.url')}
            />
            <IconButton
              icon="delete"
              label={t('profile.removeLink', { n: index + 1 })}
              onClick={() => onChange(links.toSpliced(index, 1))}
            />
          </div>
        )
      })}
    </SettingsBlock>
  )
}
