import { expect, test } from 'vitest'
import type { z } from 'zod'
import * as shapes from './communityRequests'

test.each<[string, z.ZodType, unknown, unknown]>([
  [
    'a community without a template',
    shapes.CreateCommunityRequest,
    { name: ' Ada ', description: '  ' },
    { name: 'Ada', description: '', template: 'general' },
  ],
  ['a role without a name', shapes.CreateRoleRequest, {}, { name: 'yeni rol' }],
  ['an overwrite of nothing', shapes.OverwriteRequest, { type: 'ROLE' }, { type: 'ROLE', allow: '0', deny: '0' }],
  ['an invite without wishes', shapes.CreateInviteRequest, {}, { maxAgeSec: 604_800, maxUses: 0, temporary: false }],
  [
    'an invite that never expires',
    shapes.CreateInviteRequest,
    { maxAgeSec: 0 },
    { maxAgeSec: 0, maxUses: 0, temporary: false },
  ],
  ['a nickname that shows nothing', shapes.MemberPatch, { nickname: '\u3164' }, { nickname: '' }],
  ['a ban that keeps the messages', shapes.BanRequest, {}, { deleteMessageSeconds: 0 }],
  ['a mail link', shapes.CommunityLink, { label: 'Yaz', url: 'mailto:a@b.co' }, { label: 'Yaz', url: 'mailto:a@b.co' }],
  [
    'a member query from an address',
    shapes.MemberListQuery,
    { userIds: '0', limit: '100' },
    { userIds: '0', limit: 100 },
  ],
  ['a first position', shapes.ChannelPositionUpdate, [{ id: '5', position: 0 }], [{ id: '5', position: 0 }]],
])('%s is read, with defaults for what was left out', (_, shape, given, read) => {
  expect(shape.parse(given)).toEqual(read)
})

const home = (...ids: string[]) => ({ sections: ids.map((id) => ({ id, visible: true })) })

test.each<[z.ZodType, unknown, string | undefined]>([
  [shapes.CreateCommunityRequest, { name: 'a ' }, 'Topluluk adı en az 2 karakter olmalı.'],
  [shapes.HomeLayout, home('voice', 'hero', 'voice'), 'Bir bölüm yalnızca bir kez yer alabilir.'],
  [shapes.HomeLayout, { ...home(), featuredChannelIds: ['1', '2', '3', '4'] }, 'En fazla 3 kanal öne çıkarılabilir.'],
  [shapes.CommunityPatch, { tags: [...'abcdef'] }, 'En fazla 5 etiket ekleyebilirsin.'],
  [shapes.CommunityPatch, { afkTimeout: 120 }, 'AFK süresi 1, 5, 15, 30 veya 60 dakika olabilir.'],
  [shapes.CommunityPatch, { links: [{ label: 'x', url: 'ftp://a.b' }] }, 'Bağlantı http(s) ile başlamalı.'],
  [shapes.MemberListQuery, { userIds: '1,02' }, 'Geçersiz kimlik listesi.'],
  [shapes.MemberListQuery, { userIds: Array(101).fill('1').join() }, 'Geçersiz kimlik listesi.'],
  [shapes.MemberListQuery, { limit: '101' }, undefined],
  [shapes.BanRequest, { deleteMessageSeconds: 7200 }, 'Mesaj silme süresi: yok, 1 saat, 24 saat veya 7 gün.'],
  [shapes.CreateInviteRequest, { maxUses: 2 }, 'Kullanım sınırı listedeki seçeneklerden biri olmalı.'],
  [shapes.ChannelPatch, { syncWithCategory: false }, undefined],
  [shapes.RolePositionUpdate, [{ id: '5', position: 0 }], undefined],
  [shapes.CreateRoleRequest, { permissions: '-1' }, 'İzinler ondalık sayı olarak gönderilmeli.'],
  [shapes.RolePatch, { color: 'lila' }, 'Renk bir rol rengi veya #RRGGBB olmalı.'],
  [shapes.MemberPatch, { timeoutUntil: '2026-03-04' }, 'Geçerli bir tarih gir.'],
])('%# what the server would refuse is refused with its reason', (shape, given, message) => {
  const { success, error } = shape.safeParse(given)
  expect(success).toBe(false)
  if (message) expect(error?.issues[0]?.message).toBe(message)
})
