/*
 * Draws the inline parts of parsed markup: text, emphasis, links, mentions, emoji, times and
 * spoilers. `Inlines` gives each node to `Inline`, which returns plain output, sends nested
 * children back through `Inlines`, or hands the node to a component of its own. Those for links,
 * mentions, emoji and times read `useMarkdownEnv`, which turns ids into names, colours and
 * addresses and may bring click handlers. `useResolved` ties the id lookups to the stores, so a
 * mention drawn as unknown gets its name when the record arrives.
 */
import type { MarkdownInline } from '@kelva/contract/markup'
import type { Snowflake } from '@kelva/contract/records'
import { isAllowedLinkUrl } from '@kelva/contract/validators'
import { withoutTurns } from '@kelva/shared/writingDirection'
import { ForeignLink, MentionChip, Tooltip } from '@kelva/ui'
import { type KeyboardEvent, type MouseEvent, type ReactNode, type SyntheticEvent, useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { formatDateTimeLong, formatTimestampStyle, useNowWhile } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useMessageStore } from '../messages/messageStore'
import { useMarkdownEnv } from './markdownEnv'

export function Inlines({ nodes }: { nodes: MarkdownInline[] }) {
  return nodes.map((node, index) => <Inline key={index} node={node} />)
}

function Inline({ node }: { node: MarkdownInline }) {
  switch (node.type) {
    case 'text':
      // React puts this in as text, so HTML in a message appears as it was typed.
      return node.value
    case 'br':
      return <br />
    case 'inlineCode':
      return <code className="qv-inline-code">{node.value}</code>
    case 'strong':
      return (
        <strong>
          <Inlines nodes={node.children} />
        </strong>
      )
    case 'em':
      return (
        <em>
          <Inlines nodes={node.children} />
        </em>
      )
    case 'underline':
      return (
        <u>
          <Inlines nodes={node.children} />
        </u>
      )
    case 'strike':
      return (
        <s>
          <Inlines nodes={node.children} />
        </s>
      )
    case 'spoiler':
      return (
        <Spoiler>
          <Inlines nodes={node.children} />
        </Spoiler>
      )
    case 'link':
      return (
        <NamedLink url={node.url}>
          <Inlines nodes={node.children} />
        </NamedLink>
      )
    case 'autolink':
      return <BareLink url={node.url} />
    case 'userMention':
      return <UserMention id={node.id} />
    case 'roleMention':
      return <RoleMention id={node.id} />
    case 'channelMention':
      return <ChannelMention id={node.id} />
    case 'everyone':
    case 'here':
      return <MentionChip kind="everyone">@{node.type}</MentionChip>
    case 'customEmoji':
      return <CommunityEmoji id={node.id} name={node.name} />
    case 'timestamp':
      return <Timestamp unix={node.unix} style={node.style} />
  }
}

/** Reads from the environment again whenever a store behind it changes, and renders again only for another value. */
function useResolved<Value extends string | null | undefined>(resolve: () => Value): Value {
  // The result is dropped, as this call only subscribes to the second store. Both stores compare
  // the value by identity, so `resolve` must return a string or nothing: an object built anew
  // would count as a change each time.
  useMessageStore(resolve)
  return useGatewayStore(resolve)
}

function UserMention({ id }: { id: Snowflake }) {
  const env = useMarkdownEnv()
  const name = useResolved(() => env.resolveUser(id)?.name)
  // Only after the hooks, whose number must stay the same when the name arrives later.
  if (name === undefined) return <UnknownMention prefix="@" kind="unknownUser" />
  const { onUserClick } = env
  return (
    <MentionChip className="qv-mention-user" onClick={onUserClick && ((chip) => onUserClick(id, chip))}>
      {name}
    </MentionChip>
  )
}

function RoleMention({ id }: { id: Snowflake }) {
  const env = useMarkdownEnv()
  const name = useResolved(() => env.resolveRole(id)?.name)
  // A lookup of its own, because `useResolved` takes single strings and not a pair of name and
  // color.
  const color = useResolved(() => env.resolveRole(id)?.color)
  if (name === undefined) return <UnknownMention prefix="@" kind="unknownRole" />
  return (
    <MentionChip kind="role" color={color}>
      {name}
    </MentionChip>
  )
}

function ChannelMention({ id }: { id: Snowflake }) {
  const env = useMarkdownEnv()
  const name = useResolved(() => env.resolveChannel(id)?.name)
  if (name === undefined) return <UnknownMention prefix="#" kind="unknownChannel" />
  // The community is looked up at the click and not at the render, so it is the current one; it is
  // null if the channel cannot be resolved by then.
  const { onChannelClick } = env
  return (
    <MentionChip
      kind="channel"
      onClick={onChannelClick && (() => onChannelClick(id, env.resolveChannel(id)?.communityId ?? null))}
    >
      {name}
    </MentionChip>
  )
}

interface UnknownMentionProps {
  prefix: '@' | '#'
  kind: 'unknownUser' | 'unknownRole' | 'unknownChannel'
}

function UnknownMention({ prefix, kind }: UnknownMentionProps) {
  const { t } = useI18nNamespace('chat')
  return (
    <span className="qv-mention qv-mention--unknown">
      {prefix}
      {t(`markdown.${kind}`)}
    </span>
  )
}

function CommunityEmoji({ id, name }: { id: Snowflake; name: string }) {
  const env = useMarkdownEnv()
  const address = useResolved(() => env.resolveEmoji(id))
  const text = `:${name}:`
  if (!address) return text
  return <img className="qv-emoji" src={address} alt={text} title={text} loading="lazy" draggable={false} />
}

function BareLink({ url }: { url: string }) {
  const { openLink } = useMarkdownEnv()
  // The visible text is the address itself, so this link opens without the question that
  // `NamedLink` asks.
  if (!openLink || !isAllowedLinkUrl(url)) return withoutTurns(url)
  return (
    <ForeignLink href={url}>
      <bdi>{withoutTurns(url)}</bdi>
    </ForeignLink>
  )
}

/** A link whose text may say anything, so the user is asked before it opens. */
function NamedLink({ url, children }: { url: string; children: ReactNode }) {
  const { openLink } = useMarkdownEnv()
  // With an address that is not allowed, only the text of the link is left.
  if (!isAllowedLinkUrl(url)) return children
  const title = withoutTurns(url)
  if (!openLink) {
    return (
      <span className="c-md-dead-link" title={title}>
        {children}
      </span>
    )
  }
  // Serves `onClick` and `onAuxClick`, because browsers report the middle button through the
  // second one. Without `preventDefault` the browser would follow the link before the user has
  // answered.
  const follow = (event: MouseEvent) => {
    // The right button opens the browser's menu.
    if (event.button > 1) return
    event.preventDefault()
    openLink(url, true)
  }
  return (
    <ForeignLink href={url} title={title} onClick={follow} onAuxClick={follow}>
      {children}
    </ForeignLink>
  )
}

function Timestamp({ unix, style }: { unix: number; style: string }) {
  const { locale } = useMarkdownEnv()
  const now = useNowWhile(style === 'R')
  const date = new Date(unix * 1000)
  // A date reaches 8.64e15 milliseconds from 1970, so a `unix` above 8.64e12 is invalid.
  // `toISOString` would throw for it and break the rendering; the markup is shown as text instead.
  if (Number.isNaN(date.getTime())) return `<t:${unix}:${style}>`
  return (
    <Tooltip content={formatDateTimeLong(date, locale)}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip opens with the focus */}
      <time className="qv-ts" dateTime={date.toISOString()} tabIndex={0}>
        {formatTimestampStyle(unix, style, locale, now)}
      </time>
    </Tooltip>
  )
}

function Spoiler({ children }: { children: ReactNode }) {
  const { t } = useI18nNamespace('chat')
  const [shown, setShown] = useState(false)
  // There is no way back to hidden while the component stays mounted.
  if (shown) return <span className="qv-spoiler is-shown">{children}</span>

  // Keeps the click from handlers further out, and the space key from scrolling the page.
  function reveal(event: SyntheticEvent) {
    event.preventDefault()
    event.stopPropagation()
    setShown(true)
  }
  // While hidden, the content is `inert`, so links and mentions inside can be neither pressed nor
  // focused, and a screen reader gets the label alone.
  return (
    <span
      role="button"
      tabIndex={0}
      className="qv-spoiler"
      aria-label={t('markdown.spoiler')}
      aria-expanded={false}
      onClick={reveal}
      onKeyDown={(event: KeyboardEvent) => {
        // A span with the role of a button gets no key handling from the browser.
        if (event.key === 'Enter' || event.key === ' ') reveal(event)
      }}
    >
      <span aria-hidden="true" inert>
        {children}
      </span>
    </span>
  )
}
