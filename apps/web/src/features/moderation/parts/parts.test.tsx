/*
 * Checks the shared moderation parts in the rendered application: how ids become names, what
 * reported content may link to, and how snapshots are shown. Each test starts from the same
 * session and realtime state, and reads the result from the page. The expected texts are the
 * Turkish translations, so a changed translation can fail a test here.
 */
import { fireEvent, screen } from '@testing-library/react'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { communityOf, ME, memberOf, readyOf, userOf } from '../../../core/realtime/fixtures'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { report } from '../fixtures'
import { ModerationMarkdownScope } from './ModerationMarkdownScope'
import { ModerationMessagePreview } from './ModerationMessagePreview'
import { useModerationNames } from './people'
import { ReportSnapshotPreview } from './ReportSnapshotPreview'

const AT = '2026-06-01T12:00:00.000Z'

// The namespaces are loaded before the first test, because the assertions compare translated text
// and not keys.
beforeAll(() => ensureNamespaces(['moderation', 'chat']))
// Puts community 5 and its member 8 into the realtime state. That member's nickname, Patron,
// differs from the display name Ece, which lets a test tell the two apart.
beforeEach(() => {
  applySession({ accessToken: 'token', user: ME })
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { member: memberOf('5', ME) })] }))
  const known = memberOf('5', userOf('8', { displayName: 'Ece' }), { nickname: 'Patron' })
  handleDispatch('COMMUNITY_MEMBER_ADD', known)
})

/**
 * User 0 is given on purpose: the name must still be AutoMod, because the rule for that id comes
 * before any lookup of users.
 */
const GIVEN = [userOf('0'), userOf('8', { displayName: 'Ece' }), userOf('9')]

/**
 * Takes one id for each path through `name`: 0 is the automatic moderator, 8 has a nickname in the
 * community, 9 is known only from the given list, 77 is found nowhere and keeps its number, and
 * null has no number to show.
 */
function Names() {
  const { name } = useModerationNames('5', GIVEN)
  return <p>{['0', '8', '9', '77', null].map(name).join(', ')}</p>
}

test('people have their names from the community, rules their own, and strangers their number', async () => {
  await openApp(<Names />)
  screen.getByText('AutoMod, Patron, User 9, Bilinmeyen kullanıcı (#77), Bilinmeyen kullanıcı')
})

test('reported content leads nowhere: no link opens, no picture loads, and files are links only where that is allowed', async () => {
  // The first address passes the link check and the second does not, so `a.png` is the only link
  // expected.
  const files = [
    { id: '1', filename: 'a.png', contentType: 'image/png', url: 'https://kelva.test/a.png' },
    { id: '2', filename: 'b.txt', contentType: 'text/plain', url: 'javascript:alert(1)' },
  ]
  // Holds a bare address and a labelled link, the two forms that must not become anchors while
  // links are off.
  const content = 'https://evil.test [ödül](https://evil.test/x)'
  const message = { author: null, createdAt: AT, content, attachments: files }
  await openApp(
    <ModerationMarkdownScope communityId="5" links={false}>
      <ModerationMessagePreview {...message} label="kapalı" />
      <ModerationMessagePreview {...message} label="silindi" deletedText="Bu mesaj silindi." />
    </ModerationMarkdownScope>,
  )
  // The list of anchors is compared as a whole, so any link made from the content would fail it.
  // The deleted message gets the same content and files, which shows that they are withheld and
  // not just absent.
  const shown = screen.getByRole('article', { name: 'kapalı' })
  expect([...shown.querySelectorAll('a')].map((link) => link.textContent)).toEqual(['a.png'])
  expect(shown.querySelector('img')).toBeNull()
  fireEvent.click(screen.getByText('ödül'))
  expect(screen.getByRole('article', { name: 'silindi' }).textContent).not.toMatch(/evil|a\.png/)
})

// Each pattern also fixes the order of the parts. The salon has no community, channel or owner, so
// its line must close up to source and member count. The last report is of type USER with an empty
// snapshot and must reach the fallback.
test.each([
  [
    'a webhook without a name of its own',
    report('1', {
      snapshot: {
        message: {
          channelId: '6',
          channelName: 'genel',
          content: 'yapım bitti',
          createdAt: AT,
          editedAt: null,
          attachments: [],
          embeds: 2,
        },
        author: { id: 'webhook:4', displayName: 'Yapıcı', username: 'x', avatarUrl: null },
      },
    }),
    /Yapıcı.*Webhook.*yapım bitti.*2 gömülü içerik/,
  ],
  [
    'a salon in a conversation',
    report('2', {
      targetType: 'CINEMA_SALON',
      snapshot: {
        cinema: {
          title: null,
          name: 'Gece seansı',
          sourceType: 'youtube',
          youtubeId: 'abc',
          communityName: null,
          channelName: null,
          owner: null,
          memberCount: 3,
        },
      },
    }),
    /Gece seansı.*YouTube · abc · 3 kişi/,
  ],
  ['a report whose copy lacks its part', report('3', { targetType: 'USER' }), /Önizleme yok/],
])('%s is shown as it was', async (_, reported, text) => {
  await openApp(<ReportSnapshotPreview report={reported} />)
  expect(document.body.textContent).toMatch(text)
})
