/*
 * Draws the empty state once for every illustration kind, so a kind added to that list appears
 * here by itself.
 */
import { Button, EmptyState } from '@kelva/ui'
import { ILLUSTRATION_KINDS } from '@kelva/ui/illustrations'
import type { ReactNode } from 'react'
import { Columns } from '../Columns'

/**
 * Keyed by illustration kind; a kind without an entry yields undefined and is drawn without an
 * action.
 */
const ACTIONS: Partial<Record<string, ReactNode>> = {
  'no-friends': (
    <Button size="sm" icon="invite">
      Arkadaş ekle
    </Button>
  ),
  'server-error': (
    <Button size="sm" variant="secondary" icon="refresh">
      Tekrar dene
    </Button>
  ),
}

export function EmptyStateStory() {
  return (
    <Columns count={3} stretch>
      {ILLUSTRATION_KINDS.map((kind) => (
        <EmptyState key={kind} kind={kind} headingLevel={3} action={ACTIONS[kind]} />
      ))}
    </Columns>
  )
}
