/*
 * Lists the storefront slides with their target, schedule and state, and opens the dialogs that
 * edit or delete one. As a row action only names its kind, the tab pairs it with the slide and
 * keeps both in one state, which decides the dialog to render. Each dialog does its own write and
 * names the slide list for refreshing. Without the permission to manage the market, the table is
 * shown without actions.
 */
import type { IsoTime } from '@kelva/contract/records'
import { LIVE_SLIDES_MAX, type StorefrontSlide } from '@kelva/contract/staff/market'
import { Badge, Button, EmptyState } from '@kelva/ui'
import { useState } from 'react'
import { recordRow } from '../../../../shell/parts/recordRow'
import {
  formatStaffDateTime,
  ReasonConfirmDialog,
  StaffBlock,
  StaffData,
  StaffTable,
  useStaffI18n,
  useStaffPermission,
  useStaffWrite,
} from '../../kit'
import { deleteSlide, staffMarketKeys, useStaffSlides } from '../api'
import { Thing } from '../Thing'
import { useNameIn } from '../useNameIn'
import { SlideEditor } from './SlideEditor'

/**
 * A null slide under 'edit' means a new one, whereas deleting needs an existing slide.
 */
type Doing = { kind: 'edit'; slide: StorefrontSlide | null } | { kind: 'delete'; slide: StorefrontSlide }

/** The large slides at the top of the market. */
export function StorefrontSlidesTab() {
  const { t } = useStaffI18n()
  const canEdit = useStaffPermission('market.manage')
  const query = useStaffSlides()
  // Holds the slide object itself, not its id. An open dialog therefore keeps the slide it was
  // opened with, even if the list is loaded again behind it.
  const [doing, setDoing] = useState<Doing | null>(null)
  const close = () => setDoing(null)
  return (
    <StaffData query={query} rows={4}>
      {({ slides }) => {
        // Counts the flag that arrives with the slides instead of working it out from the dates.
        // The notice appears only above the limit, so a count equal to LIVE_SLIDES_MAX shows
        // nothing.
        const live = slides.filter((slide) => slide.live).length
        return (
          <StaffBlock
            title={t('market.slides.title')}
            titleId="staff-market-slides"
            lead={t('market.slides.lead', { max: LIVE_SLIDES_MAX })}
            actions={
              canEdit && (
                <Button size="sm" icon="plus" onClick={() => setDoing({ kind: 'edit', slide: null })}>
                  {t('market.slides.new')}
                </Button>
              )
            }
          >
            {live > LIVE_SLIDES_MAX && (
              <p className="qv-t-caption qv-c-3">{t('market.slides.tooMany', { live, max: LIVE_SLIDES_MAX })}</p>
            )}
            {slides.length === 0 ? (
              <EmptyState
                kind="no-messages"
                size={90}
                headingLevel={3}
                title={t('market.slides.empty')}
                description={null}
              />
            ) : (
              <StaffTable
                labelledBy="staff-market-slides"
                columns={[
                  { label: t('market.slides.slide') },
                  { label: t('market.slides.target') },
                  { label: t('market.slides.schedule') },
                  { label: t('market.state') },
                  ...(canEdit ? [{ label: t('actions.edit'), hidden: true }] : []),
                ]}
              >
                {slides.map((slide) => (
                  <SlideRow
                    key={slide.id}
                    slide={slide}
                    onDo={canEdit ? (kind) => setDoing({ kind, slide }) : undefined}
                  />
                ))}
              </StaffTable>
            )}
            {doing?.kind === 'edit' && <SlideEditor slide={doing.slide} onClose={close} />}
            {doing?.kind === 'delete' && <DeleteSlideDialog slide={doing.slide} onClose={close} />}
          </StaffBlock>
        )
      }}
    </StaffData>
  )
}

const SlideRow = recordRow(function SlideRow({
  slide,
  onDo,
}: {
  slide: StorefrontSlide
  /**
   * Missing when the viewer may not edit. The actions cell is then left out, in step with the
   * column that the tab leaves out of the header.
   */
  onDo?: (kind: Doing['kind']) => void
}) {
  const { t, lang } = useStaffI18n()
  const nameIn = useNameIn()
  const { image, targetType, targetId, targetName, startsAt, endsAt } = slide
  // Accepts null because a slide may have just one of its two dates. The schedule cell formats
  // both as soon as either is set, and shows the text for "always" when neither is.
  const dateText = (instant: IsoTime | null) => formatStaffDateTime(instant, lang, 'medium')
  // The second entry has three outcomes. With no target id it is false, and the cell drops it
  // before joining, so just the kind is shown. With an id and a name, the cell reads as the kind,
  // a dot and the name. With an id but no name, the text for a target that is gone takes the
  // name's place.
  const target = [
    t(`market.slides.targets.${targetType}`),
    targetId !== null && (targetName ? nameIn(targetName) : t('market.slides.gone')),
  ]
  // The picture has an empty alt text because the slide's title stands right beside it. A slide
  // without an image gets an empty element of the same class in that place.
  return (
    <tr>
      <td>
        <Thing
          mark={
            image ? (
              <img src={image.url} alt="" loading="lazy" className="staff-thing-picture" />
            ) : (
              <span className="staff-thing-picture" />
            )
          }
          name={nameIn(slide.title)}
          sub={t('market.slides.position', { value: slide.position })}
        />
      </td>
      <td>{target.filter(Boolean).join(' · ')}</td>
      <td>{startsAt || endsAt ? `${dateText(startsAt)} → ${dateText(endsAt)}` : t('market.slides.always')}</td>
      <td>
        <SlideState slide={slide} />
      </td>
      {onDo && (
        <td>
          <span className="staff-cell">
            <Button size="sm" variant="ghost" onClick={() => onDo('edit')}>
              {t('actions.edit')}
            </Button>
            <Button size="sm" variant="ghost" onClick={() => onDo('delete')}>
              {t('market.slides.delete')}
            </Button>
          </span>
        </td>
      )}
    </tr>
  )
}, 'tr')

/**
 * Live is checked first, so the second badge means enabled but not live at present. If enabled
 * came first, live slides would show as scheduled. The dates are not looked at here.
 */
function SlideState({ slide: { live, enabled } }: { slide: StorefrontSlide }) {
  const { t } = useStaffI18n()
  if (live) return <Badge tone="success">{t('market.slides.live')}</Badge>
  if (enabled) return <Badge tone="warning">{t('market.slides.scheduled')}</Badge>
  return <Badge tone="outline">{t('market.hidden')}</Badge>
}

/**
 * Asks for a reason before deleting. The title names the slide in the interface's language, so
 * staff can see which row they chose.
 */
function DeleteSlideDialog({ slide, onClose }: { slide: StorefrontSlide; onClose: () => void }) {
  const { t } = useStaffI18n()
  const nameIn = useNameIn()
  const write = useStaffWrite()
  return (
    <ReasonConfirmDialog
      title={t('market.slides.deleteTitle', { name: nameIn(slide.title) })}
      description={t('market.slides.deleteLead')}
      confirmLabel={t('market.slides.delete')}
      destructive
      onConfirm={(reason) =>
        write(() => deleteSlide(slide.id, reason), { done: null, refresh: [staffMarketKeys.slides] })
      }
      onClose={onClose}
    />
  )
}
