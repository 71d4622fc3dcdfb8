/*
 * Builds the side column of a community preview from one preview object, without fetching anything
 * itself. Friends, channels and links each disappear when they have nothing to list, whereas the
 * facts block is always drawn, because its creation date and weekly activity carry no condition.
 * The message count and creation date are formatted for the reader's language.
 */
import type { DiscoveryPreview } from '@kelva/contract/discovery'
import { CATEGORY_ICONS, isCommunityCategory } from '@kelva/contract/tables'
import { isAllowedLinkUrl } from '@kelva/contract/validators'
import { AvatarStack, Chip, ForeignLink, Icon } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { channelIcon } from '../../../core/communities/channelIcons'
import { toBasicPersonView } from '../../../core/realtime/views'
import { formatCompactNumber, formatMonthYear } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'

/**
 * Caps the avatars drawn, not the number of friends named in the sentence beside them.
 */
const SHOWN_FRIENDS = 5

/** The side column: friends, channels, facts and links. */
export function PreviewDetails({ preview }: { preview: DiscoveryPreview }) {
  const { t } = useI18nNamespace('discover')
  const { channels, links } = preview
  // Links are keyed by index, so two links with the same address don't clash. A link whose address
  // fails isAllowedLinkUrl still shows its label, but as plain text that can't be clicked.
  return (
    <aside className="dprev-side" aria-label={t('preview.details')}>
      <Friends preview={preview} />
      {channels.length > 0 && (
        <Block title={t('preview.channels')}>
          <ul className="dprev-chips">
            {channels.map(({ id, type, name }) => (
              <li key={id} className="qv-chip qv-chip--tag">
                <Icon name={channelIcon(type)} size={14} />
                {name}
              </li>
            ))}
          </ul>
        </Block>
      )}
      <Block title={t('preview.info')}>
        <Facts preview={preview} />
      </Block>
      {links.length > 0 && (
        <Block title={t('preview.links')}>
          <ul className="dprev-links">
            {links.map(({ url, label }, index) => (
              <li key={index}>
                {/* Owners of communities write these addresses. */}
                {isAllowedLinkUrl(url) ? (
                  <ForeignLink href={url}>
                    <Icon name="external" size={14} />
                    {label}
                  </ForeignLink>
                ) : (
                  label
                )}
              </li>
            ))}
          </ul>
        </Block>
      )}
    </aside>
  )
}

const Block = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="dprev-block">
    <h2 className="qv-t-label">{title}</h2>
    {children}
  </section>
)

function Friends({ preview: { mutualFriends = [], mutualFriendsCount } }: { preview: DiscoveryPreview }) {
  const { t } = useI18nNamespace('discover')
  // An absent list defaults to an empty one, so both cases leave first undefined and drop the
  // whole block, whatever the count says.
  const [first] = mutualFriends
  if (!first) return null
  const name = first.displayName
  // The count includes the friend already named, hence the subtraction: a count of 4 gives the
  // first name and 3 others, while a count of 1 takes the text without a number.
  return (
    <Block title={t('preview.friends')}>
      <p className="dprev-friends">
        <AvatarStack people={mutualFriends.map((user) => toBasicPersonView(user))} size={28} max={SHOWN_FRIENDS} />
        {mutualFriendsCount > 1
          ? t('preview.friendsHere', { name, count: mutualFriendsCount - 1 })
          : t('preview.friendHere', { name })}
      </p>
    </Block>
  )
}

function Facts({ preview: { community, stats } }: { preview: DiscoveryPreview }) {
  const { t } = useI18nNamespace('discover')
  const language = useLanguage()
  const { category, preferredLocale, createdAt, tags } = community
  // Shortened here because the activity text takes it as a ready string; the number of active
  // members goes in as it is.
  const messages = formatCompactNumber(stats.messages7d, language)
  // The category is checked first because it then serves as icon key, text key and part of the
  // route; an unknown one drops its row. A set locale other than 'en' gets preview.languageTr, so
  // a third locale would need its own branch. Tags are their own React keys and so have to be
  // unique.
  return (
    <>
      <dl className="dprev-facts">
        {isCommunityCategory(category) && (
          <div>
            <dt>{t('preview.category')}</dt>
            <dd>
              <Link to={`/discover/${category}`}>
                <Icon name={CATEGORY_ICONS[category]} size={14} />
                {t(`categories.${category}`)}
              </Link>
            </dd>
          </div>
        )}
        {preferredLocale && (
          <div>
            <dt>{t('preview.language')}</dt>
            <dd>{t(preferredLocale === 'en' ? 'preview.languageEn' : 'preview.languageTr')}</dd>
          </div>
        )}
        <div>
          <dt>{t('preview.since')}</dt>
          <dd>{formatMonthYear(createdAt, language)}</dd>
        </div>
        <div>
          <dt>{t('preview.activity')}</dt>
          <dd>{t('preview.activityLine', { messages, people: stats.activeMembers7d })}</dd>
        </div>
      </dl>
      {tags.length > 0 && (
        <div className="dprev-chips">
          {tags.map((tag) => (
            <Chip key={tag} tag>
              {tag}
            </Chip>
          ))}
        </div>
      )}
    </>
  )
}
