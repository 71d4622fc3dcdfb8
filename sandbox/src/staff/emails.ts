/** The e-mails of the platform, as they look with the data of an invented person. */

import type { LocaleCode } from '@kelva/contract/records'
import type { EmailPreview, EmailTemplate } from '@kelva/contract/staff/announcements'

/** `{{name}}` and the like are filled from `SAMPLES`. */
interface Letter {
  /**
   * May hold placeholders too. renderEmail fills it once and uses the result in three places: the
   * title of the page, its heading and, without escaping, the subject it returns. The Turkish and
   * the English subject of a template have to differ, because the test of the templates compares
   * them.
   */
  subject: string
  /**
   * Plain text, not HTML. An entry becomes one paragraph element with its signs escaped, so a tag
   * written here would be shown as letters. In the text version the same entry is a block of its
   * own between blank lines.
   */
  paragraphs: readonly string[]
  /** What the button says. */
  button?: string
}

/**
 * One e-mail in both languages. A button appears when there is a `path` here and a `button` in the
 * chosen letter; with just one of the two the e-mail has no link. `internal` is either `true` or
 * left out, and it changes the footer as well as the list of templates.
 */
interface Template {
  internal?: true
  /** Where the button leads, in the application. */
  path?: string
  /**
   * These keys are the locale codes themselves, because renderEmail picks the letter by using the
   * language as a key. Both are required, so a template that lacks a translation does not compile.
   */
  tr: Letter
  en: Letter
}

/**
 * A placeholder in a letter needs an entry here under the same name. The keys are plain strings,
 * so the compiler does not notice a missing one, and filling such a letter would throw when the
 * language is read from undefined. The angle brackets in `reason` and `sender` are useful: they
 * make the previews show that filled-in text is escaped, and the test looks for `<spam>` in the
 * HTML.
 */
const SAMPLES: Record<string, Record<LocaleCode, string>> = {
  name: { tr: 'Deniz', en: 'Deniz' },
  device: { tr: 'Windows üzerinde Chrome', en: 'Chrome on Windows' },
  place: { tr: 'İzmir, Türkiye', en: 'İzmir, Türkiye' },
  newAddress: { tr: 'yeni.adres@ornek.test', en: 'new.address@example.test' },
  people: { tr: 'Ece, Mert ve 2 kişi daha', en: 'Ece, Mert and 2 others' },
  deletion: { tr: '14 Mart 2027', en: '14 March 2027' },
  until: { tr: '20 Şubat 2027', en: '20 February 2027' },
  reason: { tr: 'Topluluk kurallarına aykırı mesajlar <spam>', en: 'Messages against the guidelines <spam>' },
  community: { tr: 'Kuzey Işığı', en: 'Kuzey Işığı' },
  sender: { tr: 'Ece Yıldız <ece@ornek.test>', en: 'Ece Yıldız <ece@example.test>' },
  message: { tr: 'Merhaba, hesabıma yeni telefonumdan giremiyorum.', en: 'Hello, I cannot sign in on my new phone.' },
  idea: { tr: 'Sesli mesajları iki kat hızda dinleyebilsek.', en: 'It would be great to play voice messages faster.' },
}

/**
 * The key is the name by which a template is listed and asked for, and the order here is the order
 * of the list. The test expects 14 entries, so adding or removing one means changing that number
 * too. The two suspension letters have neither path nor button, as they ask for a reply instead of
 * a click.
 */
const TEMPLATES: Record<string, Template> = {
  'verify-email': {
    path: '/verify-email?token=ornek',
    tr: {
      subject: 'E-posta adresini doğrula',
      paragraphs: ['Merhaba {{name}},', 'KELVA hesabını kullanmaya başlamak için bu adresin senin olduğunu doğrula.'],
      button: 'Adresimi doğrula',
    },
    en: {
      subject: 'Verify your email address',
      paragraphs: ['Hi {{name}},', 'Confirm that this address is yours to start using your KELVA account.'],
      button: 'Verify my address',
    },
  },
  'reset-password': {
    path: '/reset?token=ornek',
    tr: {
      subject: 'Şifreni sıfırla',
      paragraphs: [
        'Merhaba {{name}},',
        'Yeni bir şifre belirlemek için düğmeye bas. Bağlantı bir saat geçerli.',
        'Bunu sen istemediysen bir şey yapmana gerek yok; şifren aynı kalır.',
      ],
      button: 'Yeni şifre belirle',
    },
    en: {
      subject: 'Reset your password',
      paragraphs: [
        'Hi {{name}},',
        'Press the button to choose a new password. The link works for an hour.',
        'If this wasn’t you, there is nothing to do; your password stays as it is.',
      ],
      button: 'Choose a new password',
    },
  },
  'new-device': {
    path: '/verify-device?token=ornek',
    tr: {
      subject: 'Yeni bir cihazdan giriş',
      paragraphs: [
        'Merhaba {{name}},',
        'Hesabına yeni bir cihazdan girilmek isteniyor: {{device}}, {{place}}.',
        'Bu sensen girişi onayla. Değilsen şifreni hemen değiştir.',
      ],
      button: 'Girişi onayla',
    },
    en: {
      subject: 'Sign-in from a new device',
      paragraphs: [
        'Hi {{name}},',
        'Somebody wants to sign in to your account from a new device: {{device}}, {{place}}.',
        'If it is you, approve it. If not, change your password right away.',
      ],
      button: 'Approve the sign-in',
    },
  },
  'email-change': {
    path: '/verify-email?change=1&token=ornek',
    tr: {
      subject: 'Yeni e-posta adresini onayla',
      paragraphs: ['Merhaba {{name}},', 'KELVA hesabının adresi {{newAddress}} olacak. Onaylayınca değişir.'],
      button: 'Yeni adresi onayla',
    },
    en: {
      subject: 'Confirm your new email address',
      paragraphs: ['Hi {{name}},', 'Your KELVA account will use {{newAddress}} once you confirm it.'],
      button: 'Confirm the new address',
    },
  },
  'email-changed': {
    path: '/settings/account',
    tr: {
      subject: 'E-posta adresin değişti',
      paragraphs: ['Merhaba {{name}},', 'Hesabının adresi artık {{newAddress}}. Bunu sen yapmadıysan bize hemen yaz.'],
      button: 'Hesabıma bak',
    },
    en: {
      subject: 'Your email address has changed',
      paragraphs: ['Hi {{name}},', 'Your account now uses {{newAddress}}. If this wasn’t you, write to us right away.'],
      button: 'Look at my account',
    },
  },
  'data-export-ready': {
    path: '/settings/privacy',
    tr: {
      subject: 'Veri arşivin hazır',
      paragraphs: ['Merhaba {{name}},', 'İstediğin veri arşivini indirebilirsin. Bağlantı yedi gün geçerli.'],
      button: 'Arşivi indir',
    },
    en: {
      subject: 'Your data archive is ready',
      paragraphs: ['Hi {{name}},', 'The data archive you asked for can be downloaded. The link works for seven days.'],
      button: 'Download the archive',
    },
  },
  'dm-digest': {
    path: '/messages',
    tr: {
      subject: '3 okunmamış mesajın var',
      paragraphs: ['Merhaba {{name}},', 'Sen yokken {{people}} sana yazdı.'],
      button: 'Mesajları oku',
    },
    en: {
      subject: 'You have 3 unread messages',
      paragraphs: ['Hi {{name}},', '{{people}} wrote to you while you were away.'],
      button: 'Read the messages',
    },
  },
  'account-deletion': {
    path: '/login',
    tr: {
      subject: 'Hesabın silinecek',
      paragraphs: [
        'Merhaba {{name}},',
        'Hesabın {{deletion}} tarihinde kalıcı olarak silinecek.',
        'Fikrini değiştirirsen o güne kadar giriş yapman yeterli.',
      ],
      button: 'Hesabımı geri al',
    },
    en: {
      subject: 'Your account will be deleted',
      paragraphs: [
        'Hi {{name}},',
        'Your account will be deleted for good on {{deletion}}.',
        'If you change your mind, just sign in before that day.',
      ],
      button: 'Restore my account',
    },
  },
  contact: {
    internal: true,
    path: '/staff/contact',
    tr: {
      subject: 'İletişim formu: {{sender}}',
      paragraphs: ['{{sender}} siteden yazdı:', '{{message}}'],
      button: 'Panelde aç',
    },
    en: {
      subject: 'Contact form: {{sender}}',
      paragraphs: ['{{sender}} wrote from the site:', '{{message}}'],
      button: 'Open in the panel',
    },
  },
  feedback: {
    internal: true,
    path: '/staff/feedback',
    tr: {
      subject: 'Yeni geri bildirim',
      paragraphs: ['{{name}} bir öneri gönderdi:', '{{idea}}'],
      button: 'Panelde aç',
    },
    en: { subject: 'New feedback', paragraphs: ['{{name}} sent an idea:', '{{idea}}'], button: 'Open in the panel' },
  },
  'account-suspended': {
    tr: {
      subject: 'Hesabın askıya alındı',
      paragraphs: [
        'Merhaba {{name}},',
        'Hesabın {{until}} tarihine kadar askıda. Nedeni: {{reason}}',
        'Bir yanlışlık olduğunu düşünüyorsan bu e-postayı yanıtla.',
      ],
    },
    en: {
      subject: 'Your account has been suspended',
      paragraphs: [
        'Hi {{name}},',
        'Your account is suspended until {{until}}. The reason: {{reason}}',
        'If you think this is a mistake, reply to this email.',
      ],
    },
  },
  'account-reinstated': {
    path: '/login',
    tr: {
      subject: 'Hesabın yeniden açıldı',
      paragraphs: ['Merhaba {{name}},', 'Hesabını yeniden kullanabilirsin.'],
      button: 'Giriş yap',
    },
    en: {
      subject: 'Your account is open again',
      paragraphs: ['Hi {{name}},', 'You can use your account again.'],
      button: 'Sign in',
    },
  },
  'community-suspended': {
    tr: {
      subject: '{{community}} askıya alındı',
      paragraphs: [
        'Merhaba {{name}},',
        'Sahibi olduğun {{community}} topluluğu askıya alındı. Nedeni: {{reason}}',
        'Bir yanlışlık olduğunu düşünüyorsan bu e-postayı yanıtla.',
      ],
    },
    en: {
      subject: '{{community}} has been suspended',
      paragraphs: [
        'Hi {{name}},',
        'Your community {{community}} has been suspended. The reason: {{reason}}',
        'If you think this is a mistake, reply to this email.',
      ],
    },
  },
  'community-reinstated': {
    path: '/communities',
    tr: {
      subject: '{{community}} yeniden açıldı',
      paragraphs: ['Merhaba {{name}},', '{{community}} topluluğu yeniden açık. Üyelerin onu yerinde bulacak.'],
      button: 'Topluluklarıma git',
    },
    en: {
      subject: '{{community}} is open again',
      paragraphs: [
        'Hi {{name}},',
        'Your community {{community}} is open again. Its members will find it in its place.',
      ],
      button: 'Go to my communities',
    },
  },
}

/**
 * Goes under the letters that are not internal, in the language of the letter.
 */
const FOOTER: Record<LocaleCode, string> = {
  tr: 'Bu e-postayı KELVA hesabın olduğu için aldın.',
  en: 'You got this email because you have a KELVA account.',
}

/**
 * Built once, when the module loads. The default turns a missing `internal` into a real false, so
 * `verify-email` is listed with false and `contact` with true. The letters themselves stay out of
 * the list.
 */
export const emailTemplates: readonly EmailTemplate[] = Object.entries(TEMPLATES).map(
  ([name, { internal = false }]) => ({
    name,
    internal,
  }),
)

/**
 * Works in a single pass, so the `&` of an entity it has just written is not escaped again:
 * `<spam>` becomes `&lt;spam&gt;`. The pattern and the table must name the same signs, or the
 * missing one would come out as the word undefined. The single quote is left alone, which is why
 * attributes filled with this have to stand in double quotes.
 */
const escaped = (text: string) =>
  text.replace(/[&<>"]/g, (sign) => ({ '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' })[sign]!)

/** Null for a name that no template has. */
export function renderEmail(name: string, language: LocaleCode, siteAddress: string): EmailPreview | null {
  // Asks for an own key because a plain object also inherits names such as `constructor`. A simple
  // lookup would find something under that name, and the code below would then fail for want of a
  // letter instead of returning null.
  if (!Object.hasOwn(TEMPLATES, name)) return null
  // The computed key takes the letter of the language: for `en`, `letter` is the `en` part of the
  // template.
  const { path, internal, [language]: letter } = TEMPLATES[name]!
  // `Hi {{name}},` becomes `Hi Deniz,`. The replacement is a function, so a dollar sign in a
  // sample would have no special meaning, and inserted text is not searched for further
  // placeholders. The bare braces in the pattern are allowed just as long as it has no `u` or `v`
  // flag.
  const fill = (text: string) => text.replace(/{{(\w+)}}/g, (_, field: string) => SAMPLES[field]![language])
  const subject = fill(letter.subject)
  const paragraphs = letter.paragraphs.map(fill)
  // The two parts are joined as they are. Paths begin with a slash, so a site address that ends in
  // one would give a double slash. Null takes the button out of the HTML and the text alike.
  const link = letter.button && path ? { text: letter.button, address: `${siteAddress}${path}` } : null
  // The usual footer speaks to somebody about their own account, which does not suit mail meant
  // for the team, so internal letters carry just the name.
  const footer = internal ? 'KELVA' : FOOTER[language]

  // Escaping comes after filling, so the samples are covered along with the wording, and before
  // the paragraphs are joined, so their own tags survive. The address needs it as well: the `&` in
  // the path of `email-change` becomes `&amp;` inside the link. The language goes in unescaped and
  // relies on being one of the locale codes. Without a link an empty line remains, which does not
  // show.
  const html = `<!doctype html>
<html lang="${language}">
<head><meta charset="utf-8"><title>${escaped(subject)}</title></head>
<body style="margin:0;padding:24px;background:#f3f3f7;color:#1d1d2b;font:16px/1.5 system-ui,sans-serif">
<div style="max-width:520px;margin:0 auto;padding:32px;border-radius:16px;background:#fff">
<p style="margin:0 0 20px;color:#5b3df5;font-weight:800;letter-spacing:.08em">KELVA</p>
<h1 style="margin:0 0 16px;font-size:22px;line-height:1.3">${escaped(subject)}</h1>
${paragraphs.map((text) => `<p style="margin:0 0 14px;overflow-wrap:anywhere">${escaped(text)}</p>`).join('\n')}
${link ? `<p style="margin:24px 0 0"><a href="${escaped(link.address)}" style="display:inline-block;padding:12px 20px;border-radius:10px;background:#5b3df5;color:#fff;font-weight:700;text-decoration:none">${escaped(link.text)}</a></p>` : ''}
</div>
<p style="margin:20px 0 0;color:#62627a;font-size:13px;text-align:center">${escaped(footer)}</p>
</body>
</html>`
  // Uses the filled paragraphs before escaping, since entities would be readable as such in plain
  // text. The button turns into its label, a colon and the address. Spreading an empty list when
  // there is no link avoids an empty block.
  const text = [...paragraphs, ...(link ? [`${link.text}: ${link.address}`] : []), '—', footer].join('\n\n')
  return { subject, html, text }
}
