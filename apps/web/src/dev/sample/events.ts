/*
 * Three sample events for the event card, their starts computed by `screenDate`. `satisfies`
 * checks each one against the card's props but keeps its exact type, so code that reads `cover` or
 * `where` needn't treat them as possibly absent.
 */
import type { EventCardProps } from '@kelva/ui'
import { art } from './art'
import { EVENT_GOERS, people } from './people'
import { screenDate } from './times'

/**
 * The count is a figure of its own: 42 interested, of whom `EVENT_GOERS` names six.
 */
export const FILM_NIGHT = {
  title: 'Cuma Film Gecesi',
  start: screenDate(21, 0),
  where: 'Film Kulübü · Film Gecesi',
  cover: art('dunes'),
  type: 'stage',
  interested: EVENT_GOERS,
  interestedCount: 42,
} satisfies EventCardProps

export const DEVELOPER_TALK = {
  title: 'KELVA Developer Talk',
  start: screenDate(19, 30, 26),
  where: 'KELVA Creators · Sahne',
  cover: art('nebula'),
  type: 'video',
} satisfies EventCardProps

export const TOURNAMENT_OPENING = {
  title: 'Bahar Turnuvası — Açılış',
  start: screenDate(20, 0, 27),
  where: 'Oyun Odası · 64 ilgileniyor',
  cover: art('arena'),
  type: 'voice',
  interested: [people.obel, people.tiko, people.pirel],
  variant: 'row',
} satisfies EventCardProps
