/** The boards on which the sample communities plan their work. */

import type { BoardPriority } from '@kelva/contract/boards'
import { DAY_MS, HOUR_MS } from '@kelva/contract/durations'
import { addFile } from '../founding'
import { samplePhoto } from '../samplePhoto'
import type { BoardState, CardState, CommunityState, World } from '../state'
import { createBoard, createCard, remember } from './boards'

/**
 * One card as the sample lists write it down. Nearly everything may be left out; `write` turns a
 * missing field into null, false, an empty text or an empty list, so a bare title is a complete
 * plan.
 */
interface CardPlan {
  title: string
  /** Days from now. */
  due?: number
  /**
   * Marks the due date as met. It does not choose the column, which follows from the card's place
   * in the lists given to `fill`.
   */
  isDone?: boolean
  priority?: BoardPriority
  /**
   * Names, not ids. They are compared letter by letter with the labels of the board, and a name
   * that the board lacks is dropped without an error.
   */
  labels?: string[]
  who?: string[]
  description?: string
  /** Ticked where the text begins with a tick. */
  checklist?: string[]
  /** Oldest first: who, how many hours ago, what. */
  comments?: [string, number, string][]
  /**
   * The type is taken from the third parameter of `addFile`, so a change to that signature shows
   * up here at compile time.
   */
  files?: Parameters<typeof addFile>[2][]
  isArchived?: boolean
}

/**
 * Needs the accounts, and both communities with their roles, to be in the world already, because
 * people and roles are looked up by name. Due dates, comments and creation times are counted from
 * `start`, so the boards look equally fresh whenever they are written.
 */
export function writeBoards(
  world: World,
  { north, coffee }: Record<'north' | 'coffee', CommunityState>,
  start: number,
) {
  // The assertion checks nothing at run time: a username in the plans that belongs to no account
  // breaks the lines that read `.user` from the result.
  const person = (username: string) => world.accountByName(username)!
  const ids = (usernames: string[] = []) => usernames.map((username) => person(username).user.id)

  /** Fills the columns from the left. */
  const fill = (board: BoardState, by: string, columns: CardPlan[][]) => {
    // Plans carry no column name; the first array goes to the first list, the second to the next.
    // A board therefore needs at least as many lists as arrays are passed.
    columns.forEach((cards, column) => {
      const listId = board.lists[column]!.id
      // The position sets the age: the first card of a column is nine days old, the second eight,
      // the third seven. A column with more than ten plans would get cards created after `start`.
      // `write` is declared further down, which works because `fill` is first called after both
      // exist.
      for (const [index, plan] of cards.entries()) write(board, listId, by, plan, start - (9 - index) * DAY_MS)
    })
  }

  const write = (board: BoardState, listId: string, by: string, plan: CardPlan, at: number): CardState => {
    // Rounded to a full hour, so that no card is due at an odd minute. With a start at 10:20, a
    // due of 1.9 days is 45 h 36 min later, 07:56, and becomes 08:00. The test for undefined keeps
    // 0 as a valid plan, meaning now.
    const due = plan.due === undefined ? null : Math.round((start + plan.due * DAY_MS) / HOUR_MS) * HOUR_MS
    // The reminder state follows the rounded date: 1.9 days ahead gives 'none', 0.8 gives 'soon',
    // and -1.2 gives 'overdue'. A card without a date gets 'none' too.
    const card = createCard(
      world,
      board,
      {
        listId,
        title: plan.title,
        creatorId: person(by).user.id,
        priority: plan.priority ?? null,
        dueAt: due === null ? null : world.iso(due),
        dueDone: plan.isDone ?? false,
        // A date in the past needs no reminder.
        reminded: !due || due > start + DAY_MS ? 'none' : due > start ? 'soon' : 'overdue',
        labelIds: board.labels.filter(({ name }) => plan.labels?.includes(name)).map(({ id }) => id),
        assigneeIds: ids(plan.who),
        description: plan.description ?? '',
      },
      at,
    )
    // '✓ Deniz' becomes the ticked item 'Deniz'. The mark is the tick together with its space; a
    // text without both is taken over whole as an open item.
    card.checklistItems = (plan.checklist ?? []).map((text) => ({
      id: world.newId(at),
      text: text.replace(/^✓ /, ''),
      done: text.startsWith('✓ '),
    }))
    // The history gets one entry for each person, an hour after the card was made, so that the
    // assignment does not seem older than the card.
    for (const assigneeId of card.assigneeIds) {
      remember(world, card, person(by).user.id, 'assigned', { userId: assigneeId }, at + HOUR_MS)
    }
    for (const [author, hoursAgo, content] of plan.comments ?? []) {
      const sentAt = start - hoursAgo * HOUR_MS
      const authorId = person(author).user.id
      // The plan lists the oldest comment first and the card holds the newest first, hence the
      // insertion at the front: comments from 30, 26 and 4 hours ago end up as 4, 26, 30.
      card.commentList.unshift({ id: world.newId(sentAt), authorId, content, createdAt: world.iso(sentAt) })
    }
    for (const file of plan.files ?? []) {
      const attachmentId = addFile(world, person(by), file)
      // Ties the stored file to the card. On a board file `messageId` holds the id of the card.
      Object.assign(world.attachments.get(attachmentId)!, { purpose: 'board', messageId: card.id })
      card.files.push({ attachmentId, createdAt: world.iso(at + 2 * HOUR_MS) })
    }
    // The date on the card and the entry in its history use the same moment, two days before
    // `start`. An archived plan should stand among the first seven of its column, or it would be
    // archived before it was created.
    if (plan.isArchived) {
      card.archivedAt = world.iso(start - 2 * DAY_MS)
      remember(world, card, person(by).user.id, 'archived', {}, start - 2 * DAY_MS)
    }
    return card
  }

  const tournament = createBoard(world, north.id, {
    name: 'Bahar Turnuvası',
    description: 'Kayıttan ödül törenine kadar her şey burada.',
    template: 'basic',
    labels: [
      { id: world.newId(), name: 'Yayın', color: 'role-violet' },
      { id: world.newId(), name: 'Duyuru', color: 'role-amber' },
      { id: world.newId(), name: 'Takımlar', color: 'role-mint' },
      { id: world.newId(), name: 'Acil', color: 'role-coral' },
    ],
  })
  // The second column below gets exactly three cards, so it is shown filled up to its limit.
  tournament.lists[1]!.wipLimit = 3
  fill(tournament, 'baran', [
    [
      {
        title: 'Final için sahne düzenini kur',
        due: 1.9,
        priority: 'HIGH',
        labels: ['Yayın'],
        who: ['deniz', 'emre'],
        description:
          'Sahne **cumartesi 19.00**’da açılacak.\n\n- İki spiker\n- Skor tablosu sağ üstte\n- Yedek yayıncı hazır beklesin',
        checklist: ['✓ Sahne kanalını aç', '✓ Spikerleri davet et', 'Skor tablosunu dene', 'Yedek bağlantıyı hazırla'],
        comments: [
          ['emre', 30, 'Skor tablosunun ilk hâlini ekledim, bakar mısınız?'],
          ['zeynep', 26, 'Yazılar biraz küçük, telefondan okunmuyor.'],
          ['baran', 4, 'Büyüttüm. Yarın akşam **prova** yapalım.'],
        ],
        files: [
          { filename: 'sahne-plani.png', contentType: 'image/png', ...samplePhoto() },
          {
            filename: 'akis.txt',
            contentType: 'text/plain',
            bytes: Buffer.from('19.00 Açılış\n19.15 Yarı final\n20.30 Final\n21.30 Ödüller\n'),
          },
        ],
      },
      { title: 'Ödül listesini kesinleştir', due: 3, who: ['ece'], labels: ['Duyuru'] },
      { title: 'Hakem eşleşmelerini yaz', who: ['zeynep'], priority: 'MEDIUM', labels: ['Takımlar'] },
      { title: 'Turnuva sonrası anket soruları', due: 8 },
      { title: 'Yeni başlayanlar için kısa kural özeti', labels: ['Duyuru'] },
    ],
    [
      {
        title: 'Dördüncü takımı tamamla',
        due: 0.3,
        priority: 'URGENT',
        labels: ['Takımlar', 'Acil'],
        who: ['ece', 'deniz', 'ada', 'can'],
        checklist: ['✓ Kaptan: Ece', '✓ Deniz', 'Bir destek oyuncusu bul'],
        comments: [['ada', 20, 'Ben yedek olarak yazılabilirim.']],
      },
      { title: 'Yayın afişini hazırla', due: -1.2, labels: ['Yayın', 'Duyuru'], who: ['elif'], priority: 'HIGH' },
      { title: 'Sunucu gecikmesini ölç', who: ['emre'] },
    ],
    [
      { title: 'Kayıt formunu aç', due: -5, isDone: true, who: ['baran'], labels: ['Duyuru'] },
      {
        title: 'Haritaları seç',
        due: -2,
        isDone: true,
        who: ['deniz', 'zeynep'],
        checklist: ['✓ Buz Geçidi', '✓ Kristal Mağarası', '✓ Gökyüzü Adaları'],
      },
      { title: 'Geçen yılın afişi', isArchived: true },
    ],
  ])

  // A board that is not open to everybody: viewing is tied to the roles named 'Moderatör'. If no
  // role has that name, the list of roles is simply empty.
  const team = createBoard(world, north.id, {
    name: 'Ekip içi',
    description: 'Yönetimin kendi işleri.',
    template: 'empty',
    viewAll: false,
    viewRoleIds: [...north.roles.values()].filter(({ name }) => name === 'Moderatör').map(({ id }) => id),
  })
  fill(team, 'baran', [
    [
      { title: 'Hafta sonu için iki moderatör bul', due: 2, who: ['deniz'] },
      { title: 'Kuralların İngilizcesini yaz', who: ['zeynep'] },
    ],
  ])

  // Here editing is restricted rather than viewing. The label names used by the cards below are
  // not defined in this call, so they have to match those that the 'software' template brings.
  const site = createBoard(world, coffee.id, {
    name: 'Buluşma Sitesi',
    description: 'Herkesin küçük bir parçasını yaptığı ortak proje.',
    template: 'software',
    editAll: false,
    editRoleIds: [...coffee.roles.values()].filter(({ name }) => name === 'Moderatör').map(({ id }) => id),
  })
  // Five columns, so the template has to provide at least five lists.
  fill(site, 'baran', [
    [{ title: 'Konuşmacılar için profil sayfası' }, { title: 'Karanlık tema', labels: ['İyileştirme'] }],
    [{ title: 'Kayıt onayı e-postası', labels: ['Özellik'], who: ['can'], due: 5 }],
    [
      {
        title: 'Takvimde saatler bir gün kayıyor',
        labels: ['Hata'],
        priority: 'HIGH',
        who: ['ece', 'burak'],
        due: 0.8,
        description: 'Yaz saatine geçen ülkelerde etkinlik **bir gün önce** görünüyor.',
        checklist: ['✓ Hatayı yinele', 'Testini yaz', 'Düzelt'],
      },
    ],
    [{ title: 'Sıralama düzeltmesi', labels: ['Hata'], who: ['defne'] }],
    [{ title: 'Alan adını al', who: ['baran'], due: -10, isDone: true }],
  ])
}
