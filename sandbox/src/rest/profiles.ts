/*
 * Keeps the notes an account writes about others, replaces its gallery, and answers with full
 * profiles or short user views. Handlers take the caller from `me`, work on the accounts in the
 * platform's world and leave the shape of profiles, users and galleries to the view functions.
 * Both profile routes meet in one helper, which checks that the account exists.
 */
import { gallerySchema } from '@kelva/contract/accountRequests'
import { NoteRequest, ProfileQuery } from '@kelva/contract/socialRequests'
import { toCode } from '@kelva/shared/folding'
import { body, type Family, me, param, query } from '../http'
import { invalid, unknown } from '../refusals'
import type { Account, GalleryPicture } from '../state'
import { galleryView, profileView, userView } from '../views'
import { readyAttachment } from './attachments'

export const profiles: Family = (app, platform) => {
  app.put('/users/@me/notes/:userId', async (c) => {
    const own = me(c)
    const { note } = await body(c, NoteRequest)
    if (!platform.world.accounts.has(param(c, 'userId'))) throw unknown('USER')
    // An empty note removes the entry, so the map holds only notes with text.
    if (note) own.notes.set(param(c, 'userId'), note)
    else own.notes.delete(param(c, 'userId'))
    return c.json({ note })
  })

  app.put('/users/@me/gallery', async (c) => {
    const own = me(c)
    const { items } = await body(c, gallerySchema)
    // The request is the whole new gallery in its new order: pictures it does not name are
    // dropped, and kept ones stay the same objects.
    const pictures = items.map((item): GalleryPicture => {
      if ('attachmentId' in item) {
        const { url, width = null, height = null } = readyAttachment(platform, item.attachmentId, own.user.id)
        return { id: platform.world.newId(), url: url ?? null, art: null, width, height }
      }
      const kept = own.gallery.find((picture) => picture.id === item.id)
      if (!kept) throw invalid('Bu görsel galeride yok.')
      return kept
    })
    // The set compares objects: naming one kept id twice yields the same object twice, so its size
    // is 1 against a length of 2. The gallery is assigned only after this, so a refused request
    // leaves it unchanged.
    if (new Set(pictures).size < pictures.length) throw invalid('Bir görsel galeride yalnızca bir kez durabilir.')
    own.gallery = pictures
    return c.json(galleryView(own))
  })

  const profile = (own: Account, userId: string, communityId?: string) => {
    if (!platform.world.accounts.has(userId)) throw unknown('USER')
    return profileView(platform.world, own, userId, communityId, platform.isOnline)
  }
  app.get('/users/username/:username/profile', (c) => {
    const wanted = toCode(param(c, 'username'))
    const found = [...platform.world.accounts.values()].find(({ user }) => user.username === wanted)
    return c.json(profile(me(c), found?.user.id ?? ''))
  })
  app.get('/users/:id/profile', (c) => {
    const own = me(c)
    const userId = param(c, 'id') === '@me' ? own.user.id : param(c, 'id')
    return c.json(profile(own, userId, query(c, ProfileQuery).communityId))
  })
  app.get('/users/:id', (c) => {
    me(c)
    if (!platform.world.accounts.has(param(c, 'id'))) throw unknown('USER')
    return c.json(userView(platform.world, param(c, 'id')))
  })
}
