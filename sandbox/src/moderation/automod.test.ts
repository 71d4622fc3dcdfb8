// @vitest-environment node

import type { AutoModExecution, AutoModRule, ModerationUserRecord } from '@kelva/contract/moderation'
import type { ServerMessage } from '@kelva/contract/records'
import { beforeEach, expect, test } from 'vitest'
import { names, north, sandbox, signIn } from '../testPlatform'
import type { Visitor } from '../visitor'

let deniz: Visitor
let ece: Visitor

beforeEach(async () => {
  deniz = await signIn('deniz')
  ece = await signIn('ece')
})

const channel = (name: string) => north().channels[name]!
const rules = (path = '') => `/communities/${north().id}/automod/rules${path}`
const BLOCK = { type: 'BLOCK_MESSAGE' }

async function addRule(trigger: string, metadata: object, more: object = {}): Promise<AutoModRule> {
  const body = { name: 'Kural', trigger, metadata, actions: [BLOCK], ...more }
  const answer = await deniz.call<AutoModRule>('POST', rules(), body)
  expect(answer.status).toBe(200)
  return answer.body
}

const say = async (content: string, who = ece, where = 'genel') =>
  who.call<ServerMessage & { code?: string; details?: unknown }>('POST', `/channels/${channel(where)}/messages`, {
    content,
  })

test('a blocked message reaches nobody, and its author learns why; those who manage the community may write it', async () => {
  await addRule('KEYWORD', { keywords: ['bedava*'] }, { actions: [{ ...BLOCK, customMessage: 'Reklam yok.' }] })
  const { status, body } = await say('BEDAVA zel')
  expect([status, body.code, body.details]).toEqual([
    403,
    'AUTOMOD_BLOCKED',
    { message: { tr: 'Reklam yok.', en: 'Reklam yok.' } },
  ])
  expect((await say('günaydın')).status).toBe(200)
  expect((await say('bedava mı?', deniz)).status).toBe(200)
  await deniz.settle()
  expect(deniz.events('MESSAGE_CREATE').map((message: ServerMessage) => message.content)).toEqual([
    'günaydın',
    'bedava mı?',
  ])
})

test('edits, polls and forum posts are judged too, and what is refused leaves no trace', async () => {
  const { id } = (await say('günaydın')).body
  await addRule('KEYWORD', { keywords: ['bedava'] })
  const path = `/channels/${channel('genel')}/messages/${id}`
  expect((await ece.call('PATCH', path, { content: 'bedava' })).body.code).toBe('AUTOMOD_BLOCKED')
  const poll = { question: 'Ne zaman?', options: [{ text: 'Bedava olunca' }, { text: 'Hiç' }], durationHours: 1 }
  const asked = await ece.call('POST', `/channels/${channel('genel')}/messages`, { poll })
  expect(asked.body.code).toBe('AUTOMOD_BLOCKED')
  const forum = Object.values(north().channels).find(
    (channelId) => sandbox.platform.world.channels.get(channelId)?.type === 'FORUM',
  )
  const threads = sandbox.platform.world.threads.size
  const post = { name: 'Bedava', message: { content: 'soru' } }
  expect((await ece.call('POST', `/channels/${forum}/threads`, post)).body.code).toBe('AUTOMOD_BLOCKED')
  expect(sandbox.platform.world.threads.size).toBe(threads)
  expect(sandbox.platform.world.findMessage(id)?.content).toBe('günaydın')
})

test('an alert shows the words and notifies nobody, a timeout creates a case, and managers get both', async () => {
  const alert = { type: 'SEND_ALERT', channelId: channel('yönetim') }
  const content = `bedava <@${names.users.deniz}>`
  await addRule('KEYWORD', { keywords: ['bedava'] }, { actions: [alert, { type: 'TIMEOUT', durationSec: 600 }] })
  expect((await say(content)).status).toBe(200)
  expect((await say('bir şey daha')).body.code).toBe('TIMED_OUT')
  await Promise.all([deniz.settle(), ece.settle()])
  const alerts = deniz.events('MESSAGE_CREATE').filter(({ channelId }) => channelId === channel('yönetim'))
  expect(alerts).toMatchObject([{ authorName: 'AutoMod', mentions: [], embeds: [{ description: content }] }])
  const told = deniz.events('AUTOMOD_ACTION_EXECUTION') as AutoModExecution[]
  expect(told.map(({ action, matched }) => [action.type, matched])).toEqual([
    ['SEND_ALERT', 'bedava'],
    ['TIMEOUT', 'bedava'],
  ])
  expect(ece.events('AUTOMOD_ACTION_EXECUTION')).toEqual([])
  const path = `/communities/${north().id}`
  expect((await deniz.call('GET', `${path}/automod/executions?limit=1`)).body).toEqual({ executions: [told[1]] })
  const { body } = await deniz.call<ModerationUserRecord>('GET', `${path}/moderation/users/${names.users.ece}`)
  expect(body.cases[0]).toMatchObject({ type: 'TIMEOUT', moderatorId: '0', durationSec: 600, reason: 'Kural' })
})

test('repetitions count in all channels, within their time; exempt places are left alone', async () => {
  await addRule('SPAM', { duplicateLimit: 2, duplicateWindowSec: 60 }, { exemptChannels: [channel('oyun')] })
  expect((await say('Selam!')).status).toBe(200)
  expect((await say('SELAM!', ece, 'oyun')).status).toBe(200)
  expect((await say('selam!')).status).toBe(403)
  expect((await say('selam!', ece, 'oyun')).status).toBe(200)
  sandbox.platform.setClock(Date.now() + 61_000)
  expect((await say('selam!')).status).toBe(200)
})

test('the community’s own invites and mentions inside code are allowed; a slow expression blocks nothing', async () => {
  const own = [...sandbox.platform.world.invites.values()].find((invite) => invite.communityId === north().id)?.code
  await addRule('INVITE_LINK', {})
  await addRule('MENTION_SPAM', { mentionLimit: 1 })
  await addRule('KEYWORD', { regexes: ['a*a*a*a*a*a*a*a*b'] })
  const [one, two] = [`<@${names.users.deniz}>`, `<@${names.users.mert}>`]
  const answers = []
  for (const text of [
    `kelva.gg/${own}`,
    'kelva.gg/baska',
    `\`${one} ${two}\``,
    `${one} ${one}`,
    `${one} ${two}`,
    'a'.repeat(60),
  ]) {
    answers.push((await say(text)).status)
  }
  expect(answers).toEqual([200, 403, 200, 200, 403, 200])
})

test('where only listed links are allowed, those of the platform itself are too, a GIF for example', async () => {
  await addRule('LINK', { linkMode: 'allow', domains: ['izinli.example'] })
  const { gifs } = (await ece.call<{ gifs: { url: string }[] }>('GET', '/gifs/trending')).body
  const answers = []
  for (const text of [gifs[0]!.url, sandbox.url.replace('127.0.0.1', 'localhost'), 'https://baska.example']) {
    answers.push((await say(text)).status)
  }
  expect(answers).toEqual([200, 200, 403])
})

test('rules are written by those who manage the community, and a refusal names the field', async () => {
  const rule = await addRule('KEYWORD', { keywords: ['a'], allowList: ['b'] })
  const change = async (body: object) =>
    (await deniz.call<{ code?: string; details?: unknown }>('PATCH', rules(`/${rule.id}`), body)).body
  expect((await ece.call('GET', rules())).status).toBe(403)
  expect(await change({ metadata: { allowList: ['c'] } })).toMatchObject({
    metadata: { keywords: ['a'], allowList: ['c'] },
  })
  expect(await change({ metadata: { regexes: ['a', '(a+)+'], keywords: Array(1001).fill('a') } })).toMatchObject({
    code: 'VALIDATION_ERROR',
    details: [
      { path: 'metadata/keywords', message: expect.stringContaining('too_big') },
      { path: 'metadata/regexes/1', problem: 'nested_quantifier' },
    ],
  })
  expect(await change({ metadata: { keywords: [] } })).toMatchObject({ details: { field: 'metadata.keywords' } })
  expect(await change({ exemptRoles: ['77'] })).toMatchObject({ code: 'UNKNOWN_ROLE' })
  expect(await change({ exemptChannels: ['77'] })).toMatchObject({
    code: 'UNKNOWN_CHANNEL',
    details: { channelId: '77' },
  })
  expect((await deniz.call('DELETE', rules(`/${rule.id}`))).status).toBe(204)
  expect(await change({ enabled: false })).toMatchObject({ code: 'UNKNOWN_AUTOMOD_RULE' })
})
