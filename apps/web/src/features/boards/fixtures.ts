/** Cards and boards for tests; each test names what matters to it. */
import type { BoardCard, BoardDetail, CardDetail } from '@kelva/contract/boards'

export const boardCard = (fields: Partial<BoardCard> = {}): BoardCard => ({
  id: '1',
  boardId: '7',
  listId: '71',
  position: 1024,
  title: 'Afiş',
  priority: null,
  dueAt: null,
  dueDone: false,
  labelIds: [],
  assigneeIds: [],
  checklist: { done: 0, total: 0 },
  comments: 0,
  attachments: 0,
  hasDescription: false,
  archivedAt: null,
  ...fields,
})

export const cardDetail = (fields: Partial<CardDetail> = {}): CardDetail => ({
  ...boardCard(),
  description: '',
  checklistItems: [],
  commentList: [],
  activity: [],
  attachmentList: [],
  users: [],
  ...fields,
})

export const boardDetail = (fields: Partial<BoardDetail> = {}): BoardDetail => ({
  board: {
    id: '7',
    communityId: '5',
    name: 'Kış',
    description: '',
    viewAll: true,
    viewRoleIds: [],
    editAll: true,
    editRoleIds: [],
    canEdit: true,
    canManage: true,
  },
  lists: [
    { id: '71', name: 'Yapılacak', wipLimit: null },
    { id: '72', name: 'Bitti', wipLimit: null },
  ],
  cards: [],
  labels: [],
  users: [],
  ...fields,
})
