/*
 * Parses sample bodies with the request schemas. One test compares the cleaned output and its
 * defaults, the other looks at the message of the first issue for each refused input.
 */
import { expect, test } from 'vitest'
import type { z } from 'zod'
import { CreateWebhookRequest, EmojiPatch, ExecuteWebhookRequest, webhookUrlSchema } from './integrationRequests'

test('requests are cleaned, and a webhook’s message notifies only people unless it says otherwise', () => {
  expect(EmojiPatch.parse({ name: ' PikaChu ' })).toEqual({ name: 'pikachu' })
  expect(CreateWebhookRequest.parse({ name: ' AutoMod 2 ' })).toEqual({ name: 'AutoMod 2' })
  // `toMatchObject` ignores fields that are not listed, such as `flags`.
  expect(ExecuteWebhookRequest.parse({ embeds: [{ title: 'Sürüm' }] })).toMatchObject({
    content: '',
    allowedMentions: { parse: ['users'], users: [], roles: [] },
  })
})

// Messages are matched in part, so `http(s)` is enough for both addresses. The embed has a
// `siteName` to show that this field alone does not count as content.
test.each<[string, z.ZodType, unknown, string]>([
  ['an emoji of one letter', EmojiPatch, { name: 'a' }, 'Emoji adı 2–32 karakter olmalı'],
  ['a webhook that passes for the platform', CreateWebhookRequest, { name: ' System ' }, 'Bu ad kullanılamaz.'],
  ['an address with a password', webhookUrlSchema, 'https://a:b@kelva.test', 'http(s)'],
  ['an address of another kind', webhookUrlSchema, 'ftp://kelva.test', 'http(s)'],
  ['a message of spaces', ExecuteWebhookRequest, { content: ' ' }, 'İçerik veya gömülü içerik gerekli.'],
  ['an empty embed', ExecuteWebhookRequest, { embeds: [{ siteName: 'Ada' }] }, 'Gömülü içerik boş olamaz.'],
])('%s is refused', (_, shape, given, message) => {
  expect(shape.safeParse(given).error?.issues[0]?.message).toContain(message)
})
