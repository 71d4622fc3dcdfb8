import type { Rolldown } from 'vite'

export const LANGUAGES = ['tr', 'en']

/** Needed by every signed-in page. */
const FRAME = {
  code: ['src/shell/AppShell.tsx', 'src/core/server/ServerData.tsx'],
  texts: ['mobile', 'notifications'],
}

/**
 * The pages with which visits usually begin, by the beginning of their address; a conversation has several addresses
 * and goes by its name. The first script asks for their files at once, so each names all code and texts that it cannot
 * be shown without. Any other page works as well and comes a little later. `budgets.json` limits their size.
 */
export const FIRST_PAGES = {
  conversation: {
    code: [
      'src/features/communities/channels/ChannelPage.tsx',
      'src/features/chat/view/ChatView.tsx',
      'src/features/chat/threads/threadSync.ts',
    ],
    texts: ['community', 'social', 'chat', 'threads', 'search'],
  },
  '/home': { code: ['src/features/home/HomePage.tsx'], texts: ['home'] },
  '/friends': { code: ['src/features/social/friends/FriendsPage.tsx'], texts: ['social'] },
  '/messages': { code: ['src/features/chat/conversations/DmHome.tsx'], texts: ['social'] },
  '/notifications': { code: ['src/features/notifications/NotificationsPage.tsx'], texts: [] },
  '/events': { code: ['src/features/events/EventsPage.tsx'], texts: ['community', 'events', 'chat'] },
  '/arena': {
    code: ['src/features/arena/ArenaPage.tsx'],
    texts: ['arena', 'market', 'community', 'social', 'chat', 'threads', 'profile', 'search', 'voice'],
  },
  '/market': { code: ['src/features/economy/MarketPage.tsx'], texts: ['market'] },
  '/settings': { code: ['src/features/settings/SettingsPage.tsx'], texts: ['settings', 'communitySettings'] },
  '/settings/account': { code: ['src/features/settings/account/AccountSection.tsx'], texts: [] },
} satisfies Record<string, { code: string[]; texts: string[] }>

type Chunk = Rolldown.OutputChunk

/** The files into which the build has put the start of every visit, and what each of these pages adds to it. */
export function findFirstFiles(bundle: Rolldown.OutputBundle) {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const holding = (module: string) => {
    const found = chunks.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(`/${module}`)))
    if (!found) throw new Error(`firstPages.ts names ${module}, which is not in the build.`)
    return found
  }
  const withImports = (files: Chunk[]) => {
    const all = new Set(files)
    // A set also visits what is added to it meanwhile.
    for (const { imports } of all) for (const next of chunks) if (imports.includes(next.fileName)) all.add(next)
    return [...all]
  }

  const start = {
    first: holding('src/core/start/early.ts'),
    application: holding('src/main.tsx'),
    signIn: holding('src/auth/LoginPage.tsx'),
  }
  const present = new Set(withImports(Object.values(start)))
  const pages: { page: string; language: string; files: Chunk[] }[] = []
  // The frame comes first, so that no page names its files again. Its address is empty, so it matches every page.
  for (const [page, { code, texts }] of Object.entries({ '': FRAME, ...FIRST_PAGES })) {
    const files = withImports(code.map(holding)).filter((file) => !present.has(file))
    if (!page) for (const file of files) present.add(file)
    pages.push({ page, language: '', files })
    for (const language of LANGUAGES) {
      const textFiles = new Set(texts.map((name) => holding(`locales/${language}/${name}.json`)))
      if (textFiles.size > 0) pages.push({ page, language, files: [...textFiles] })
    }
  }
  return { start, pages }
}

/** The files of all these pages, which are worth the best compression. */
export function allFirstFiles(bundle: Rolldown.OutputBundle): Set<Chunk> {
  const { start, pages } = findFirstFiles(bundle)
  return new Set([...Object.values(start), ...pages.flatMap(({ files }) => files)])
}
