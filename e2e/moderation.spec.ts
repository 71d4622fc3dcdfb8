/*
 * Takes moderation through several browsers at once: a filter rule that stops a message, a report
 * that reaches the queue, and two moderators deciding on the same report. Pages are opened before
 * the event they should learn of, and are not reloaded, so what they show later has to arrive
 * while they are open. The order of steps between the browsers is therefore part of what is
 * tested.
 */
import { expect, test, writerAs } from './platform'

test('a rule written in the editor stops the next message in another browser, and its author understands why', async ({
  visit,
  controls,
}) => {
  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  const member = await visit('ece', `/c/${id}/${channels.genel}`)
  const box = member.getByRole('textbox', { name: /mesaj gönder/ })
  // The member's page is ready before the rule exists, so the rule has to work on a channel that
  // is already open.
  await box.waitFor()

  const manager = await visit('deniz', `/c/${id}/settings/security`)
  await manager.getByRole('button', { name: 'Kural oluştur' }).click()
  // The button's absence shows that the editor has replaced the list. Going back must then lead to
  // the list again, from where the editor is opened a second time.
  await expect(manager.getByRole('button', { name: 'Kural oluştur' })).toHaveCount(0)
  await manager.goBack()
  await manager.getByRole('button', { name: 'Kural oluştur' }).click()
  await manager.getByRole('textbox', { name: 'Anahtar kelimeler' }).fill('bedava*')
  await manager.getByRole('textbox', { name: 'Anahtar kelimeler' }).press('Enter')
  await manager.getByRole('textbox', { name: 'Yazana gösterilecek mesaj' }).fill('Burada reklam yapmıyoruz.')
  // Holds a zero-width space and capitals, and goes on after the keyword. `bedava*` still has to
  // match: without the invisible character and in lower case the word begins with "bedava", which
  // is the part the result shows.
  await manager.getByRole('textbox', { name: 'Örnek mesaj' }).fill('BE\u200bDAVAYA gel')
  await expect(manager.getByRole('status', { name: 'Test sonucu' })).toContainText('Eşleşti: “bedava”')
  // The page stays usable while an expression runs that would take minutes.
  await manager.getByRole('textbox', { name: 'Düzenli ifadeler' }).fill('a*a*a*a*a*a*a*a*b')
  await manager.getByRole('textbox', { name: 'Düzenli ifadeler' }).press('Enter')
  await manager.getByRole('textbox', { name: 'Örnek mesaj' }).fill('a'.repeat(60))
  await expect(manager.getByRole('status', { name: 'Test sonucu' })).toContainText('çok yavaş çalışabilir')
  // Taken out before saving, so that the rule holds the keyword alone.
  await manager.getByRole('button', { name: 'a*a*a*a*a*a*a*a*b öğesini kaldır' }).click()
  await manager.getByRole('button', { name: 'Kaydet' }).click()
  // After saving, the focus lands on the new rule in the list instead of being lost with the
  // editor.
  await expect(manager.getByRole('button', { name: '“Anahtar kelime filtresi” kuralını düzenle' })).toBeFocused()

  await box.fill('Bedava zel isteyen?')
  await box.press('Enter')
  await expect(member.getByText('Burada reklam yapmıyoruz.')).toBeVisible()
  // The text stays, so that it can be changed and sent.
  await expect(box).toHaveValue('Bedava zel isteyen?')
  // The manager's page has stayed open since the rule was saved, and the entry has to name both
  // the writer and the channel.
  await expect(manager.getByRole('list', { name: 'Son AutoMod eylemleri' })).toContainText('Ece Yıldız · #genel')

  await manager.getByRole('switch', { name: '“Anahtar kelime filtresi” kuralını etkinleştir' }).click()
  await expect(manager.getByText('“Anahtar kelime filtresi” kapatıldı')).toBeVisible()
  // Sends the text that was left in the box. The notice awaited before shows that the rule is off,
  // otherwise the message could still be stopped.
  await box.press('Enter')
  await expect(member.getByRole('article').last()).toContainText('Bedava zel isteyen?')
  await expect(box).toHaveValue('')

  // Where no links are allowed, the platform's own still are.
  await manager.getByRole('button', { name: 'Kural oluştur' }).click()
  await manager.getByRole('radio', { name: /^Bağlantılar/ }).click()
  await manager.getByRole('radio', { name: 'Yalnızca listedekilere izin ver' }).click()
  // Two links in one sample: the member's own address belongs to the platform and must be passed
  // over, so the match names example.com only.
  await manager.getByRole('textbox', { name: 'Örnek mesaj' }).fill(`${member.url()} https://example.com`)
  await expect(manager.getByRole('status', { name: 'Test sonucu' })).toContainText('Eşleşti: “example.com”')
  await manager.getByRole('button', { name: 'Kaydet' }).click()
  await expect(manager.getByText('Kural oluşturuldu')).toBeVisible()
  // The link rule is saved by now, so a GIF picked here shows that it does not stop the platform's
  // own pictures.
  await member.getByRole('button', { name: 'GIF' }).click()
  await member.getByRole('list', { name: 'Popüler GIF’ler' }).getByRole('button').first().click()
  await expect(member.getByRole('article').last().getByRole('img', { name: 'GIF' })).toBeVisible()
})

test('a report arrives at once in the browser of a moderator, with what was said at that moment', async ({
  visit,
  controls,
}) => {
  const { communities, users } = await controls.world()
  const { id, channels } = communities['Kuzey Işığı']!
  const moderator = await visit('deniz', `/c/${id}/settings/moderation`)
  const queue = moderator.getByRole('list', { name: /^Raporlar/ })
  // The queue is on screen before the report is made, so the card has to appear in it without a
  // reload.
  await queue.waitFor()

  const author = await visit('emre', `/c/${id}/${channels.genel}`)
  await (await writerAs(controls, 'emre'))(channels.genel!, `Bedava zel için özelden yaz <@${users.burak}>`)
  const reporter = await visit('ece', `/c/${id}/${channels.genel}`)
  await reporter.getByText('Bedava zel için özelden yaz').click({ button: 'right' })
  await reporter.getByRole('menuitem', { name: 'Mesajı bildir' }).click()
  const dialog = reporter.getByRole('dialog', { name: 'Mesajı bildir' })
  // The optional details come last.
  await expect(dialog.getByRole('radio').first()).toBeFocused()
  await dialog.getByRole('radio', { name: /^Spam/ }).click()
  await dialog.getByRole('button', { name: 'Bildir' }).click()
  await expect(reporter.getByText('Bildirimin topluluk moderatörlerine iletildi.')).toBeVisible()

  const card = queue.getByRole('listitem').first()
  await expect(card).toContainText('Bedava zel için özelden yaz @Burak Işık')
  await expect(card).toContainText('Bildiren: Ece Yıldız')

  // An author who edits the message afterwards does not change the report.
  await author.getByText('Bedava zel için özelden yaz').click({ button: 'right' })
  await author.getByRole('menuitem', { name: 'Düzenle' }).click()
  await author.getByRole('textbox', { name: /düzenle/i }).fill('Günaydın herkese')
  await author.keyboard.press('Enter')
  // Waits until the edit has reached another browser. Only then does opening the report prove that
  // its copy is independent of the message.
  await expect(reporter.getByText('Günaydın herkese').last()).toBeVisible()
  // The second click of a double click must not add another step to the history, or going back
  // once would not return to the queue.
  await card.getByRole('button', { name: 'İncele' }).dblclick()
  const copy = moderator.getByRole('region', { name: 'Bildirim anındaki kopya' })
  await expect(copy).toContainText('Bedava zel için özelden yaz')
  await expect(copy).toContainText('Mesaj bildirimden sonra düzenlendi')
  // However it was opened, going back takes one step.
  await moderator.goBack()
  await expect(queue).toBeVisible()
})

test('a moderator acts by keyboard alone, and the late decision of another one undoes nothing', async ({
  visit,
  controls,
}) => {
  const { id } = (await controls.world()).communities['Kuzey Işığı']!
  const [first, second] = await Promise.all([
    visit('deniz', `/c/${id}/settings/moderation`),
    visit('zeynep', `/c/${id}/settings/moderation`),
  ])
  // Finds the report by its accessible name, which begins with the reason and contains the person
  // reported. Both moderators thus act on the same one.
  const reportOn = (page: typeof first) =>
    page.getByRole('list', { name: /^Raporlar/ }).getByRole('listitem', { name: /^Taciz.*Burak Işık/ })
  // The second moderator's dialog stays open with its note while the first one decides.
  await reportOn(second).getByRole('button', { name: 'Reddet' }).click()
  const dismissal = second.getByRole('dialog', { name: 'Rapor reddedilsin mi?' })
  await dismissal.getByRole('textbox').fill('Şakaymış.')

  await reportOn(first).getByRole('button', { name: 'Eylem uygula' }).focus()
  await first.keyboard.press('Enter')
  await expect(first.getByRole('button', { name: 'Uyar' })).toBeFocused()
  await first.getByRole('textbox', { name: 'Sonuç notu' }).fill('Üçüncü kez.')
  await first.getByRole('button', { name: 'Uyar' }).focus()
  await first.keyboard.press('Enter')
  // Choosing the warning moves the focus to the reason, so typing can start at once. From there
  // two presses of Tab lead to the button that confirms.
  await expect(first.getByRole('textbox', { name: 'Sebep' })).toBeFocused()
  await first.keyboard.type('Sesli odada kimseye laf atma.')
  await first.keyboard.press('Tab')
  await first.keyboard.press('Tab')
  await first.keyboard.press('Enter')
  await expect(first.getByText('Burak Işık uyarıldı.')).toBeVisible()
  await expect(first.getByText('“İşlem yapıldı” olarak kapatıldı')).toBeVisible()
  await expect(first.getByText('Sonuç notu: Üçüncü kez.')).toBeVisible()

  // Back in the queue, the next report has the focus.
  await first.getByRole('button', { name: 'Kuyruğa dön' }).press('Enter')
  await expect(reportOn(first)).toHaveCount(0)
  await expect(first.getByRole('list', { name: /^Raporlar/ }).getByRole('button', { name: 'İncele' })).toBeFocused()

  // The report leaves the second queue as well, yet the dialog opened from it has to survive with
  // what was typed.
  await expect(reportOn(second)).toHaveCount(0)
  await dismissal.getByRole('button', { name: 'Reddet' }).click()
  // The late decision is turned down with an explanation, and the note is kept for its writer.
  await expect(dismissal).toContainText('Bu arada başka bir moderatör karar verdi.')
  await expect(dismissal.getByRole('textbox')).toHaveValue('Şakaymış.')
})
