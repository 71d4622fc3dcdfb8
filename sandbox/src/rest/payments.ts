/**
 * The practice payment page, which replaces the one of a card provider. A browser comes here without a token, so the
 * address itself is the secret. No money is moved and no card is needed.
 */

import { textIn } from '@kelva/contract/localizedText'
import type { Context } from 'hono'
import { html } from 'hono/html'
import type { OrderState } from '../economy/state'
import { type Env, type Family, param } from '../http'

/**
 * Inserted as a plain string, so the html helper escapes it. Quotes, ampersands and angle brackets
 * would become entities, which a browser does not decode inside a style element; keep the rules
 * free of them.
 */
const STYLE = `
  :root { color-scheme: light dark; --page: #eef1f7; --card: #fff; --quiet: #f5f7fb; --line: #c9d0e0; --text: #1c2333;
    --soft: #56607a; --main: #3d53d8 }
  @media (prefers-color-scheme: dark) {
    :root { --page: #0d0f1a; --card: #181b2b; --quiet: #212539; --line: #3b415c; --text: #f0f2fa; --soft: #a7aec6;
      --main: #5468ec }
  }
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: var(--page); color: var(--text);
    font: 16px/1.5 system-ui, sans-serif }
  main { box-sizing: border-box; width: min(26rem, calc(100vw - 2rem)); margin: 1rem 0; padding: 1.75rem;
    background: var(--card); border-radius: 1rem; box-shadow: 0 12px 40px #0002 }
  h1 { margin: 0 0 .5rem; font-size: 1.25rem } p { margin: 0 0 1.25rem; color: var(--soft) }
  dl { margin: 0 0 1.5rem; padding: 1rem; background: var(--quiet); border-radius: .75rem }
  dt { color: var(--soft); font-size: .875rem } dd { margin: 0 0 .75rem; font-weight: 600 } dd:last-child { margin: 0 }
  form { display: grid; gap: .75rem }
  button, a { box-sizing: border-box; width: 100%; padding: .75rem; border: 1px solid var(--line); border-radius: .75rem;
    background: none; color: inherit; font: inherit; font-weight: 600; text-align: center; text-decoration: none;
    cursor: pointer; display: block }
  button[value=approve] { background: var(--main); border-color: var(--main); color: #fff }
  button:focus-visible, a:focus-visible { outline: 3px solid #8fa0ff; outline-offset: 2px }
`

/**
 * Looked up by the order owner's language, so both languages must keep the same keys.
 */
const WORDS = {
  tr: {
    title: 'Deneme ödemesi',
    lead: 'Bu bir deneme sayfasıdır: para çekilmez, kart bilgisi istenmez.',
    product: 'Ürün',
    total: 'Toplam (KDV dahil)',
    approve: 'Ödemeyi onayla',
    decline: 'Reddet',
    done: 'Bu ödeme sonuçlandı',
    doneLead: 'Sonucu sipariş sayfanda görürsün.',
    back: 'Siparişe dön',
    unknown: 'Böyle bir ödeme yok',
  },
  en: {
    title: 'Practice payment',
    lead: 'This is a practice page: no money moves and no card is asked for.',
    product: 'Product',
    total: 'Total (incl. VAT)',
    approve: 'Approve the payment',
    decline: 'Decline',
    done: 'This payment has been answered',
    doneLead: 'Your order page shows the outcome.',
    back: 'Back to the order',
    unknown: 'There is no such payment',
  },
}

export const payments: Family = (app, platform) => {
  // The redirect after the form ends at this address, so it has to stay under `siteAddress`, the
  // one outside address that the page's policy allows for forms.
  const orderPage = (order: OrderState) => `${platform.siteAddress}/market/orders/${order.id}`

  // Frame for each answer that is a page. `content` is either a fragment made with html, which is
  // inserted as markup, or a plain string, which is escaped like the title.
  const page = (c: Context<Env>, language: 'tr' | 'en', title: string, content: unknown, status: 200 | 404 = 200) => {
    // The page depends on the order's status, and a stored copy could still show the buttons after
    // the payment was answered.
    c.header('cache-control', 'no-store')
    // The form's answer needs a referrer, or it would be refused like a request from another site.
    c.header('referrer-policy', 'same-origin')
    // The answer of the form leads back to the application, which the policy has to allow too.
    const policy = `default-src 'none'; style-src 'unsafe-inline'; form-action 'self' ${platform.siteAddress}; frame-ancestors 'none'`
    // `default-src` shuts out scripts, images and connections, and only inline style is opened
    // again. Form targets and framing are not covered by that fallback, so both need their own
    // entry.
    c.header('content-security-policy', policy)
    return c.html(
      html`<!doctype html><html lang="${language}"><meta charset="utf-8" /><meta name="viewport" content="width=device-width" /><title>${title}</title><style>${STYLE}</style><main><h1>${title}</h1>${content}</main></html>`,
      status,
    )
  }
  const orderOf = (c: Context<Env>) => platform.economy.orders.byPaymentToken(param(c, 'token'))
  // The visitor carries no token, so the language comes from the account that placed the order.
  const languageOf = (order: OrderState) => platform.account(order.userId).settings.locale

  app.get('/market/pay/:token', (c) => {
    const order = orderOf(c)
    // Without an order there is no owner to take a language from, so this page is in Turkish.
    if (!order) return page(c, 'tr', WORDS.tr.unknown, '', 404)
    const language = languageOf(order)
    const words = WORDS[language]
    // The buttons are shown only while the payment is pending. In any other status a reload or an
    // old link gives this notice and the way back.
    if (order.status !== 'PAYMENT_PENDING') {
      return page(
        c,
        language,
        words.done,
        html`<p>${words.doneLead}</p><a href="${orderPage(order)}">${words.back}</a>`,
      )
    }
    // The item may be missing, and so may its amount label. The empty parts are filtered out
    // before joining, so no lone separator is left on the page.
    const item = platform.world.economy.items.get(order.itemId)
    // The total is kept in kuruş and divided by 100 for display: 12990 becomes 129.90 lira. A null
    // total is shown as zero.
    const price = new Intl.NumberFormat(language, { style: 'currency', currency: 'TRY' })
    return page(
      c,
      language,
      words.title,
      html`<p>${words.lead}</p>
        <dl><dt>${words.product}</dt><dd>${[item?.amountLabel, textIn(item?.name, language)].filter(Boolean).join(' · ')}</dd><dt>${words.total}</dt><dd>${price.format((order.totalTryKurus ?? 0) / 100)}</dd></dl>
        <form method="post"><button name="answer" value="approve">${words.approve}</button><button name="answer" value="decline">${words.decline}</button></form>`,
    )
  })

  // The form names no action, so the browser posts to the address it is on and the token in the
  // path finds the order again.
  app.post('/market/pay/:token', async (c) => {
    const order = orderOf(c)
    if (!order) return page(c, 'tr', WORDS.tr.unknown, '', 404)
    const { answer } = await c.req.parseBody()
    // Any other value, or none, changes nothing and still leads back to the order page.
    if (answer === 'approve' || answer === 'decline')
      platform.economy.orders.paymentAnswered(order, answer === 'approve')
    // Status 303 makes the browser load the order page with GET, so reloading there does not send
    // the answer again.
    return c.redirect(orderPage(order), 303)
  })
}
