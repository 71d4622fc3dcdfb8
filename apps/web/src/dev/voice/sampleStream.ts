import { people } from '../sample/people'

/** The game that the third sample person shares in every story and screen. */
export const SAMPLE_STREAM = { person: people.pirel, title: 'Elden Ring' }
