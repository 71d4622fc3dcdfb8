// @vitest-environment node

import { HOUR_MS } from '@kelva/contract/durations'
import type { ContentAccessGrant, ContentMessage, ContentSearchPage } from '@kelva/contract/staff/content'
import { expect, test } from 'vitest'
import { controls, names, north, sandbox, signIn, signInStaff } from '../testPlatform'
import type { Visitor } from '../visitor'

/**
 * Exercises the staff's access to what people have written: searching public places, removing
 * content, and opening private conversations through grants. The tests act through requests and
 * then look at the events members receive, the staff audit and the world itself. Within a test the
 * order matters, since later steps use the messages, files and grants of earlier ones.
 */
const REASON = 'Kurallara aykırı.'

/**
 * The kind picks the matching member of the page union, so the items come back with their own type
 * and need no casts.
 */
async function find<Kind extends ContentSearchPage['kind']>(visitor: Visitor, kind: Kind, filters: object = {}) {
  const query = new URLSearchParams({ kind, ...filters })
  type Page = Extract<ContentSearchPage, { kind: Kind }>
  return (await visitor.call<Page>('GET', `/staff/content/search?${query}`)).body
}

const logged = () => sandbox.platform.world.staff.audit.map(({ action }) => action)
const channelNamed = (name: string) => north().channels[name]!
const refusedFor = (reason: string) => ({ status: 403, body: { details: { reason } } })

test('a search finds what everybody may read, with its filters in the log, and nothing of a private place', async () => {
  const [nil] = await signInStaff('nil')
  // A team channel and a private conversation both give an empty page, not an error, so the answer
  // does not reveal that such messages exist.
  const team = await find(nil, 'messages', { q: 'iki moderatör daha' })
  expect(team).toEqual({ kind: 'messages', items: [], next: null })
  expect((await find(nil, 'messages', { q: 'Akşam geliyor musun' })).items).toEqual([])

  // Gives the community by its name in lower case and the channel by its id, to try both ways of
  // naming a place.
  const byEce = { user: '@ece', community: 'kuzey ışığı', channel: channelNamed('genel') }
  const first = await find(nil, 'messages', byEce)
  expect(first.items).toHaveLength(25)
  expect(new Set(first.items.map(({ author }) => author?.username))).toEqual(new Set(['ece']))
  // next is the id of the last item shown, and passing it as before continues with older messages.
  const second = await find(nil, 'messages', { ...byEce, before: first.next! })
  // The ids are too long for exact comparison as ordinary numbers, hence BigInt.
  expect(BigInt(second.items[0]!.id)).toBeLessThan(BigInt(first.items.at(-1)!.id))
  // The log keeps the filters that were used, so it can be seen later what was searched for.
  expect(sandbox.platform.world.staff.audit.at(-1)).toMatchObject({ action: 'CONTENT_SEARCH', details: byEce })

  expect((await find(nil, 'communities', { user: 'ece' })).items).toMatchObject([{ name: 'Sinema Kulübü' }])
  expect((await find(nil, 'profiles', { q: 'sınav haftası' })).items).toMatchObject([{ user: { username: 'can' } }])

  // Mentioned channels are shown by name, unless only a few people may know it.
  const [open, closed] = [channelNamed('oyun'), channelNamed('yönetim')]
  const deniz = await signIn('deniz')
  // Mentions a person, an open channel and a closed one in the same text, so that one message
  // covers both outcomes.
  const content = `Tanışın: <@${names.users.can}>, <#${open}>, <#${closed}>`
  await deniz.call('POST', `/channels/${channelNamed('genel')}/messages`, { content })
  const [said] = (await find(nil, 'messages', { q: 'tanışın' })).items
  expect(said).toMatchObject({ content, names: { [names.users.can!]: 'can', [open]: 'oyun' } })
  // The id stays visible in the text, but the closed channel's name must not be handed out with
  // it.
  expect(said!.names).not.toHaveProperty(closed)

  // Members no longer see a closed community, but the staff still have to look into its messages.
  const { world } = sandbox.platform
  const coffee = [...world.communities.values()].find(({ name }) => name === 'Kod Kahvesi')!
  // Suspends the community by hand, moving it from one map to the other without the approval
  // steps.
  world.communities.delete(coffee.id)
  world.staff.suspendedCommunities.set(coffee.id, { community: coffee, reason: REASON, since: world.iso() })
  expect((await find(nil, 'messages', { q: 'yarım saatte çıktı' })).items).toMatchObject([
    { place: { communityName: 'Kod Kahvesi' } },
  ])

  // A date written the Turkish way is refused with a message that names the expected form.
  expect((await nil.call('GET', '/staff/content/search?from=1.1.2027')).body).toMatchObject({
    message: 'Tarih YYYY-AA-GG biçiminde olmalı.',
  })
})

test('content that the staff remove disappears for everybody at once, and leaves a trace in its place', async () => {
  const [nil] = await signInStaff('nil')
  const deniz = await signIn('deniz')
  const [message] = (await find(nil, 'messages', { q: 'kristal mağarasını' })).items
  // Each removal carries a reason, and the body can add the fields to clear.
  const remove = (path: string, body: object = {}) =>
    nil.call('POST', `/staff/content/${path}`, { reason: REASON, ...body })
  expect((await remove(`messages/${message!.id}/remove`)).status).toBe(204)
  // Events reach the visitor with a delay, so they have to settle before they are read.
  await deniz.settle()
  // deletedBy is null, so members are not told who removed the message.
  expect(deniz.events('MESSAGE_DELETE').at(-1)).toMatchObject({ id: message!.id, deletedBy: null })
  const around = await nil.call('GET', `/staff/content/messages/${message!.id}`)
  // The staff still see that a message stood here and which one it was, but its text is gone.
  const traces = (around.body as { messages: ContentMessage[] }).messages.filter(({ deleted }) => deleted)
  expect(traces).toMatchObject([{ id: message!.id, content: '' }])

  // One file of two leaves the message; a message that was nothing but its file goes with it.
  const files = (await find(nil, 'attachments', { channel: channelNamed('ekran-görüntüleri') })).items
  const sunrise = files.find(({ filename }) => filename === 'gun-dogumu.png')!
  await remove(`attachments/${sunrise.id}/remove`)
  await deniz.settle()
  // The message survives with its other file, so members receive an update and not a deletion.
  expect(deniz.events('MESSAGE_UPDATE').at(-1)).toMatchObject({ attachments: [{ filename: 'kiyi.png' }] })
  const coast = files.find(({ filename }) => filename === 'kiyi.png')!
  // Looks up the message that holds the remaining file and blanks its text, so that the file is
  // the last thing in it.
  const holder = sandbox.platform.world
    .messagesOf(coast.place!.channelId)
    .find(({ attachmentIds }) => attachmentIds.includes(coast.id))!
  holder.content = ''
  await remove(`attachments/${coast.id}/remove`)
  await deniz.settle()
  expect(deniz.events('MESSAGE_DELETE').at(-1)).toMatchObject({ id: holder.id })

  await remove(`users/${names.users.can}/clear`, { fields: ['displayName', 'status'] })
  await remove(`communities/${north().id}/clear`, { fields: ['description', 'icon'] })
  await deniz.settle()
  // A cleared display name falls back to the username, because an account needs something to be
  // shown by.
  expect(deniz.events('USER_UPDATE').at(-1)).toMatchObject({ username: 'can', displayName: 'can' })
  // Clearing the icon leaves the banner as it was: only the named fields change.
  expect(deniz.events('COMMUNITY_UPDATE').at(-1)).toMatchObject({ description: '', iconArt: null, bannerArt: 'aurora' })
  // Checks that the four actions were logged, in whatever order and among other entries.
  expect(logged()).toEqual(
    expect.arrayContaining([
      'MESSAGE_REMOVE',
      'ATTACHMENT_REMOVE',
      'PROFILE_CONTENT_REMOVE',
      'COMMUNITY_CONTENT_REMOVE',
    ]),
  )
})

test('a private conversation opens for who asked, once somebody else agreed, for one hour, and every look is logged', async () => {
  // Declared with let because asli and kerem sign in again after the clock has been moved.
  let [asli, kerem, nil] = await signInStaff('asli', 'kerem', 'nil')
  const { world } = sandbox.platform
  const said = [...world.messages.values()].flat().find(({ content }) => content === 'Akşam geliyor musun?')!
  const ask = (body: object) => asli.call('POST', '/staff/content/grants', { reason: REASON, ...body })
  const basis = { legalReference: '2027/12' }

  // Even with staff rights, a private message cannot be opened by its id alone.
  expect(await asli.call('GET', `/staff/content/messages/${said.id}`)).toMatchObject(refusedFor('CONTENT_PRIVATE'))
  // A request needs a basis. With neither a legal reference nor a report, the answer points to the
  // missing reportId.
  expect((await ask({ messageId: said.id })).body).toMatchObject({ details: { field: 'reportId' } })
  const open = world.messagesOf(channelNamed('genel'))[0]!
  // A grant for a message that everybody may read is refused, as there is nothing to open.
  expect(await ask({ messageId: open.id, ...basis })).toMatchObject(refusedFor('CONTENT_PUBLIC'))
  expect((await nil.call('GET', '/staff/content/grants')).body).toMatchObject({ code: 'MISSING_PERMISSIONS' })

  // This request names the conversation and a time. The repeat below names a message in the same
  // conversation and is still recognised as the same request.
  const { approval } = (await ask({ channelId: said.channelId, at: said.createdAt, ...basis })).body as {
    approval: { id: string; targetId: string }
  }
  // Asking again after a lost answer makes no second request.
  expect((await ask({ messageId: said.id, ...basis })).status).toBe(409)
  const messages = (visitor: Visitor) => visitor.call('GET', `/staff/content/grants/${approval.targetId}/messages`)
  // Until somebody agrees, the grant exists but shows nothing, even to the person who asked.
  expect(await messages(asli)).toMatchObject(refusedFor('GRANT_CLOSED'))
  await kerem.call('POST', `/staff/approvals/${approval.id}/approve`)
  // Approving a grant does not open the conversation to the person who approved it.
  expect(await messages(kerem)).toMatchObject(refusedFor('GRANT_CLOSED'))
  const shown = (await messages(asli)).body as { messages: ContentMessage[] }
  expect(shown.messages.map(({ content }) => content)).toContain(said.content)
  // The grant is logged before the approval that brought it about, and then comes the one
  // successful look. The refused attempts leave no entry in between.
  expect(logged().slice(-3)).toEqual(['CONTENT_ACCESS_GRANT', 'APPROVAL_APPROVE', 'CONTENT_VIEW'])

  const remove = (grantId?: string) =>
    asli.call('POST', `/staff/content/messages/${said.id}/remove`, { reason: REASON, grantId })
  // An open grant is not applied silently: removing a private message needs its id in the request.
  expect(await remove()).toMatchObject(refusedFor('CONTENT_PRIVATE'))
  expect((await remove(approval.targetId)).status).toBe(204)

  // One second past the hour, so the grant has certainly run out. Both people then sign in again
  // under the new clock.
  await controls.setClock(new Date(Date.now() + HOUR_MS + 1000))
  ;[asli, kerem] = await signInStaff('asli', 'kerem')
  expect(await messages(asli)).toMatchObject(refusedFor('GRANT_CLOSED'))
  // The notice to the people concerned can still be recorded after the grant has expired.
  await asli.call('POST', `/staff/content/grants/${approval.targetId}/notice`, { notice: 'informed' })
  const history = (await kerem.call('GET', '/staff/content/grants')).body as { items: ContentAccessGrant[] }
  expect(history.items[0]).toMatchObject({ status: 'EXPIRED', canView: false, notice: 'informed' })
})

test('nobody opens a conversation in which they take part, and an ended grant stays closed', async () => {
  const [asli, kerem] = await signInStaff('asli', 'kerem')
  const { world } = sandbox.platform
  const own = [...world.conversations.values()].find(({ type }) => type === 'GROUP_DM')!
  // Makes kerem a member of the conversation that he is about to be asked to approve.
  own.memberIds.push(names.users.kerem!)
  const { approval } = (
    await asli.call('POST', '/staff/content/grants', {
      messageId: own.lastMessageId,
      legalReference: '2027/12',
      reason: REASON,
    })
  ).body as { approval: { id: string; targetId: string } }
  // Somebody who takes part in a conversation cannot agree to its being opened either.
  expect(await kerem.call('POST', `/staff/approvals/${approval.id}/approve`)).toMatchObject(
    refusedFor('CONFLICT_OF_INTEREST'),
  )

  const { items } = (await asli.call('GET', '/staff/content/grants')).body as { items: ContentAccessGrant[] }
  // Takes a grant that is viewable already, since the one requested above was never approved.
  const active = items.find(({ canView }) => canView)!
  await asli.call('POST', `/staff/content/grants/${active.id}/close`, { note: 'Bitti' })
  expect(await asli.call('GET', `/staff/content/grants/${active.id}/messages`)).toMatchObject(
    refusedFor('GRANT_CLOSED'),
  )
  // The note given on closing becomes the reason in the log.
  expect(world.staff.audit.at(-1)).toMatchObject({ action: 'CONTENT_ACCESS_CLOSE', reason: 'Bitti' })
})
