import { GALLERY_GROUP_ORDER, type GalleryGroup, type GalleryStory } from './story'

export interface StoryGroup {
  name: GalleryGroup
  stories: readonly GalleryStory[]
}

const lowerTurkish = (text: string) => text.toLocaleLowerCase('tr-TR')

/** A group that the order doesn't name comes last. */
const placeOf = ({ name }: StoryGroup) => {
  const place = (GALLERY_GROUP_ORDER as readonly string[]).indexOf(name)
  return place < 0 ? GALLERY_GROUP_ORDER.length : place
}

/**
 * The stories that a search finds, by group. Titles are compared as Turkish lower-cases them; identifiers are code, where
 * "I" belongs to "i".
 */
export function findStories(stories: readonly GalleryStory[], search: string): StoryGroup[] {
  const query = lowerTurkish(search.trim())
  const groups = new Map<GalleryGroup, GalleryStory[]>()
  for (const story of stories) {
    if (!lowerTurkish(story.title).includes(query) && !story.id.toLowerCase().includes(query)) continue
    const group = groups.get(story.group)
    if (group) group.push(story)
    else groups.set(story.group, [story])
  }
  return Array.from(groups, ([name, found]) => ({ name, stories: found })).sort((a, b) => placeOf(a) - placeOf(b))
}
