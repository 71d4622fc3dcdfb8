/**
 * Assistive technology: every page of the route table and the main dialogs, in both languages, must be free of what
 * axe-core calls serious. A new page is walked to as soon as it has its row there.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Locator, Page } from '@playwright/test'
import type axe from 'axe-core'
import { SAMPLE_PASSWORD } from '../sandbox/src/index'
import type { SandboxSummary } from '../sandbox/src/testClient'
import { expect, PHONE, test } from './platform'

declare global {
  interface Window {
    axe: typeof axe
  }
}

const AXE = createRequire(import.meta.url).resolve('axe-core/axe.min.js')
const ROUTE_TABLE = readFileSync('apps/web/src/core/routes/routeTable.tsx', 'utf8')
const PATHS = [...ROUTE_TABLE.matchAll(/(?:routeEntry\(|path: )'(\/[^']*)'/g)].map(([, path]) => path!)
/** Pages with many sections, which are found by their links. */
const isSection = (path: string) => path.endsWith('/:section') || path.endsWith('/:section?')
const SECTION_ADDRESSES = PATHS.filter(isSection).map((path) => new RegExp(`^${path.replace(/:\w+\??/g, '[^/]+')}$`))

/** The address of a route, with a sample value for each parameter. */
function sampleAddress(path: string, { communities, conversations, salons }: SandboxSummary): string {
  const community = communities['Kuzey Işığı']!
  const samples: Record<string, string> = {
    ':boardId?': community.boards['Bahar Turnuvası']!,
    ':category': 'music',
    ':channelId': path.startsWith('/messages') ? conversations[0]!.id : community.channels.genel!,
    ':code': 'KUZEY',
    ':communityId': community.id,
    ':eventId?': community.events['Akşam Lobisi']!,
    ':messageId?': '',
    ':section?': '',
    ':salonId': salons['Büyük Salon']!,
    ':slug': community.slug,
    ':username': 'ece',
    '*': '',
  }
  const parts = path.split('/').map((part) => {
    const sample = part.startsWith(':') ? samples[part] : (samples[part] ?? part)
    if (sample === undefined) throw new Error(`${path} needs a sample of ${part} here`)
    return sample
  })
  return parts.join('/').replace(/(?<=.)\/+$/, '')
}

/** Opens an address of the application without reloading the page, and waits until its screen is shown. */
const go = (page: Page, address: string): Promise<void> =>
  page.evaluate(async (to) => {
    const heading = () => document.querySelector('h1, [aria-level="1"]')
    const [screen, title] = [document.querySelector('main'), heading()?.textContent]
    const start = performance.now()
    history.pushState(null, '', to)
    dispatchEvent(new PopStateEvent('popstate'))
    const stands = () =>
      heading() &&
      !document.querySelector('[aria-busy="true"]') &&
      // The old screen stays until the next one has loaded. Few addresses lead to the screen already shown.
      (document.querySelector('main') !== screen ||
        heading()?.textContent !== title ||
        performance.now() - start > 5000)
    while (!stands()) {
      if (performance.now() - start > 20_000) throw new Error(`${to} has no first heading, or loads for ever`)
      await new Promise(requestAnimationFrame)
    }
  }, address)

const LAYERS = '[role="dialog"], [role="menu"]'

/** What opens a dialog or a menu on a channel's page. */
function layersOf(page: Page, language: string): (() => Promise<unknown>)[] {
  const text = (namespace: string, key: string): string => {
    const texts = JSON.parse(readFileSync(`locales/${language}/${namespace}.json`, 'utf8'))
    return key.split('.').reduce((group, part) => group[part], texts)
  }
  const button = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const menuOf = (element: Locator, key?: string) => async () => {
    await element.first().click({ button: 'right' })
    // Where there is touch, menus are sheets.
    if (key) await page.locator(LAYERS).getByText(text('community', key), { exact: true }).click()
  }
  const community = page.locator('.qv-rail').getByRole('button', { name: 'Kuzey Işığı' })
  const channel = page.getByRole('link', { name: 'oyun' })
  return [
    async () => {
      await page.keyboard.press('Control+k')
      await page.getByRole('dialog').getByRole('combobox').fill('a')
    },
    async () => {
      await page.keyboard.press('Control+f')
      await page.getByRole('dialog').getByRole('combobox').fill('harita')
      await page.keyboard.press('Enter')
      await page.getByRole('dialog').locator('mark').first().waitFor()
    },
    () => page.keyboard.press('Control+/'),
    () => page.keyboard.press('Control+Shift+N'),
    () => page.keyboard.press('Control+e'),
    menuOf(community),
    menuOf(community, 'menu.invite'),
    menuOf(community, 'menu.createChannel'),
    menuOf(community, 'menu.createEvent'),
    menuOf(community, 'menu.privacy'),
    menuOf(community, 'menu.nickname'),
    menuOf(channel, 'menu.deleteChannel'),
    async () => {
      await button(language === 'tr' ? 'Topluluk menüsü' : 'Community menu')
      await page.locator(LAYERS).getByText(text('community', 'menu.recordings'), { exact: true }).click()
    },
    () => page.locator('.qv-member').nth(3).click(),
    async () => {
      await page.locator('.qv-member').nth(3).click({ button: 'right' })
      await page.locator(LAYERS).getByText(text('social', 'menu.report'), { exact: true }).click()
      await page.getByRole('dialog').getByRole('radio').first().waitFor()
    },
    () => button(text('chat', 'pins.title')),
    async () => {
      await page.getByRole('button', { name: new RegExp(`^${text('notifications', 'bell')}, `) }).click()
      await page.getByRole('dialog').getByRole('article').first().waitFor()
    },
    () => button(language === 'tr' ? 'Topluluk ekle' : 'Add a community'),
    () => button(text('common', 'feedback.bubble')),
    // Last, since it leaves the channel.
    async () => {
      await go(page, '/tasks')
      await page.getByRole('button', { name: 'Final için sahne düzenini kur' }).click()
      await page.getByRole('dialog').getByRole('checkbox').first().waitFor()
    },
    async () => {
      await go(page, '/messages')
      await page.getByRole('link', { name: 'Hafta Sonu Planı' }).last().click()
      await button(text('cinema', 'entry.open'))
    },
    async () => {
      await go(page, '/market')
      await page.getByRole('button', { name: text('market', 'wallet.open').split(' · ')[0] }).click()
      await page.getByRole('dialog').getByRole('listitem').first().waitFor()
    },
    () =>
      page
        .getByRole('button', { name: text('market', 'buyWithTry') })
        .first()
        .click(),
    async () => {
      await go(page, '/arena')
      await button(text('arena', 'listings.open'))
    },
  ]
}

/** The serious faults of what is shown, each as the element and what is wrong with it. */
async function faults(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    // Elements that still fade in have too little contrast.
    const motions = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    await Promise.allSettled(motions.map(({ finished }) => finished))
    const { violations } = await window.axe.run(
      { exclude: ['[data-examined]'] },
      {
        resultTypes: ['violations'],
        rules: {
          'target-size': { enabled: true },
          // The accessible names of rows leave out their second line (a handle, a count) on purpose.
          'label-content-name-mismatch': { enabled: false },
        },
      },
    )
    // Hidden texts that do not scroll with their list: a screen reader that goes there scrolls the whole page away.
    const astray = [...document.querySelectorAll<HTMLElement>('.qv-sr')].filter((text) => {
      let place = text.parentElement
      while (place && place !== text.offsetParent && !/auto|scroll/.test(getComputedStyle(place).overflowY)) {
        place = place.parentElement
      }
      return place !== text.offsetParent
    })
    // The frame's navigation is the same on every page, so it is examined once.
    for (const panel of document.querySelectorAll('#shell-nav > *')) panel.setAttribute('data-examined', '')
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, nodes }) => nodes.map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`))
      .concat(astray.map((text) => `placed outside of its list: ${text.parentElement!.outerHTML.slice(0, 300)}`))
  })
}

// Recording every step would take longer than the journey itself.
test.use({ trace: 'off' })

for (const [language, theme, device] of [
  ['tr', 'midnight', {}],
  ['en', 'light', PHONE],
] as const) {
  test.describe(language, () => {
    test.use(device)

    test(`assistive technology can use every page (${language})`, async ({ page, controls }) => {
      test.slow()
      const world = await controls.world()
      await controls.joinSalon('deniz', world.salons['Büyük Salon']!)
      const found = new Map<string, string>()
      const look = async (place: string) => {
        for (const fault of await faults(page)) if (!found.has(fault)) found.set(fault, place)
      }

      const seen = new Set(['/'])
      const walk = async () => {
        const addresses = PATHS.filter((path) => !isSection(path)).map((path) => sampleAddress(path, world))
        const { id, channels } = world.communities['Kuzey Işığı']!
        for (const name of ['oyun', 'rehberler', 'yavaş-sohbet', 'Lobi']) addresses.push(`/c/${id}/${channels[name]}`)
        addresses.push(`/c/${id}/settings`, '/market/games/kiyi-ligi', '/market/earn')
        for (const name of ['genel', 'Lobi']) addresses.push(`/c/${id}/channels/${channels[name]}/settings`)
        // What is gone says so as a page of its own.
        addresses.push(
          '/c/1',
          '/c/1/1',
          '/c/1/events',
          '/c/1/boards',
          `/c/${id}/boards/1`,
          '/messages/1',
          '/discover/c/1',
        )
        for (const address of addresses) {
          if (seen.has(address)) continue
          await go(page, address)
          const { pathname: place, search } = new URL(page.url())
          // The page asks for a sign-in, so it is left for the walk of a signed-in person.
          if (search.startsWith('?next=')) return
          seen.add(address)
          if (place !== address && seen.has(place)) continue
          seen.add(place)
          await look(place)
          const links = await page.locator('a').evaluateAll((all) => all.map((a) => (a as HTMLAnchorElement).pathname))
          const sections = links.filter((link) => SECTION_ADDRESSES.some((pattern) => pattern.test(link)))
          addresses.push(...new Set(sections.filter((link) => !addresses.includes(link))))
        }
      }

      // A script tag would be against the page's policy.
      await page.addInitScript({ path: AXE })
      await page.addInitScript((locale) => localStorage.setItem('kelva.locale', locale), language)
      await page.goto('/login')
      await walk()

      const answer = await page.request.post('/api/v1/auth/login', {
        data: { login: 'deniz', password: SAMPLE_PASSWORD, platform: 'web' },
      })
      const headers = { authorization: `Bearer ${(await answer.json()).accessToken}` }
      await page.request.patch('/api/v1/users/@me', { headers, data: { locale: language } })
      await page.request.patch('/api/v1/users/@me/settings', { headers, data: { theme } })
      await page.goto('/home')
      // The theme arrives with the person's settings.
      await expect(page.locator('html')).toHaveAttribute('data-theme', theme)
      await walk()

      // Low enough that long dialogs scroll.
      await page.setViewportSize({ width: 1440, height: 480 })
      await go(page, sampleAddress('/c/:communityId/:channelId', world))
      await page.locator('.shell').evaluate((shell) => shell.setAttribute('data-examined', ''))
      for (const openLayer of layersOf(page, language)) {
        await openLayer()
        const layer = page.locator(LAYERS).first()
        await expect(layer).toBeVisible()
        await expect(page.locator('[aria-busy="true"]')).toHaveCount(0)
        await look((await layer.getAttribute('aria-label')) ?? (await layer.innerText()).slice(0, 40))
        await expect(async () => {
          await page.keyboard.press('Escape')
          await expect(page.locator(LAYERS)).toHaveCount(0, { timeout: 500 })
        }).toPass()
      }

      expect([...found].map(([fault, place]) => `${place}: ${fault}`).join('\n\n')).toBe('')
    })

    test(`every section of the staff console suits assistive technology (${language})`, async ({ visit, platform }) => {
      test.slow()
      const { user, settings } = platform.platform.world.accountByName('asli')!
      user.locale = language
      Object.assign(settings, { locale: language, theme })
      const page = await visit('asli', '/home', device)
      await page.addInitScript({ path: AXE })
      await page.goto('/staff')
      await expect(page.locator('html')).toHaveAttribute('data-theme', theme)
      const sections = page.locator('#shell-nav a[href^="/staff"]')
      await expect(sections.first()).toBeAttached()
      const found: string[] = []
      for (const link of await sections.evaluateAll((all) => all.map((a) => (a as HTMLAnchorElement).pathname))) {
        await go(page, link)
        found.push(...(await faults(page)).map((fault) => `${link}: ${fault}`))
      }
      expect(found.join('\n\n')).toBe('')
    })
  })
}
