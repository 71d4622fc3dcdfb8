/** How ZEL is earned: the rules, and quests with their rewards. */
import { type Family, me, param } from '../http'

export const quests: Family = (app, platform) => {
  // Renamed because `quests` is already the name of this function.
  const { quests: questsOf, earning } = platform.economy

  app.get('/economy/rules', (c) => c.json(earning.summary(me(c).user.id)))

  app.get('/quests', (c) => c.json({ quests: questsOf.listFor(me(c)) }))

  app.post('/quests/:id/claim', (c) => {
    const own = me(c)
    const quest = questsOf.find(param(c, 'id'), own)
    const reward = questsOf.claim(quest, own)
    // Built after the claim, so the answer shows the quest as the claim left it.
    return c.json({ reward, quest: questsOf.view(quest, own) })
  })

  // The visit and return routes share lookup and answer; only the step that is recorded differs.
  for (const step of ['visit', 'return'] as const) {
    app.post(`/quests/:id/${step}`, (c) => {
      const own = me(c)
      const quest = questsOf.find(param(c, 'id'), own)
      if (step === 'visit') questsOf.visit(quest, own)
      else questsOf.returned(quest, own)
      return c.json(questsOf.view(quest, own))
    })
  }
}
