import { SCENE_KINDS, type SceneKind } from '@kelva/ui'

const ARENA_GAME_SCENES: Readonly<Record<string, SceneKind>> = {
  valorant: 'arena',
  'counter-strike-2': 'city',
  'league-of-legends': 'peaks',
  'pubg-mobile': 'dunes',
  'rocket-league': 'aurora',
  minecraft: 'forest',
}

/** The drawn scenery of a game without a picture; always the same one. */
export function sceneForGame(slug: string): SceneKind {
  if (Object.hasOwn(ARENA_GAME_SCENES, slug)) return ARENA_GAME_SCENES[slug]!
  let hash = 7
  for (const character of slug) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) >>> 0
  return SCENE_KINDS[hash % SCENE_KINDS.length]!
}
