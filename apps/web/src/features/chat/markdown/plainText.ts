import type { MarkdownBlock } from '@kelva/contract/markup'
import { messagePlainText } from '../../../core/markup/plainText'
import type { MarkdownEnv } from './markdownEnv'

/** A message without its markup, with people, roles and channels called as the screen calls them. */
export function plainTextIn(env: MarkdownEnv, source: string | MarkdownBlock[]): string {
  return messagePlainText(source, {
    user: (id) => env.resolveUser(id)?.name,
    role: (id) => env.resolveRole(id)?.name,
    channel: (id) => env.resolveChannel(id)?.name,
  })
}
