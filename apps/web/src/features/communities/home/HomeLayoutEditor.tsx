/*
 * Edits a draft layout that belongs to the caller. No control keeps a copy: each one shows a value
 * from the layout prop and reports a change as a patch, and the new value returns through the
 * props. Nothing is saved here. The order and visibility of sections, the featured channels, the
 * welcome text and the focus of the cover are separate parts of the draft, and a patch carries one
 * of them.
 */
import type { HomeLayout } from '@kelva/contract/communities'
import type { Channel, Snowflake } from '@kelva/contract/records'
import type { HomeSection } from '@kelva/contract/tables'
import { Icon, IconButton, Slider, Switch, TextArea } from '@kelva/ui'
import { type ReactNode, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { channelsInOrder } from '../../../core/communities/communityChannels'
import { useGatewayStore } from '../../../core/realtime/store'
import { percentText } from '../../../core/texts/i18n'
import { CheckLine } from '../CheckLine'
import { SECTION_VIEWS } from './HomeGrid'
import { MAX_FEATURED, moveHomeSection, toggleFeaturedChannel } from './homeLayout'

/**
 * Limits the text field only; the function that builds the request body passes the welcome text on
 * at its full length.
 */
const WELCOME_LENGTH = 2000
/**
 * The picker has no line for a channel of another type, such as a voice channel.
 */
const FEATURED_TYPES: readonly Channel['type'][] = ['TEXT', 'ANNOUNCEMENT', 'FORUM']

/**
 * Only the top-level fields of a patch are optional. A change within the sections or the banner
 * focus must therefore pass that whole field, with the untouched parts copied.
 */
interface EditorProps {
  layout: HomeLayout
  onChange: (patch: Partial<HomeLayout>) => void
}

interface HomeLayoutEditorProps extends EditorProps {
  communityId: Snowflake
  /** The cover is an uploaded picture. */
  hasBanner: boolean
}

/** The editor of the home page, which shows every change at once. */
export function HomeLayoutEditor({ communityId, layout, onChange, hasBanner }: HomeLayoutEditorProps) {
  const { t } = useTranslation('community')
  const parts = { layout, onChange }
  return (
    <section className="chedit" aria-label={t('homeEdit.title')}>
      <div className="chedit-head">
        <Icon name="edit" size={18} />
        <h2 className="qv-t-h3">{t('homeEdit.title')}</h2>
        <span className="qv-t-sm qv-c-3">{t('homeEdit.hint')}</span>
      </div>
      <div className="chedit-columns">
        <SectionList {...parts} />
        <div className="chedit-column">
          <FeaturedPicker communityId={communityId} {...parts} />
          <TextArea
            label={t('homeEdit.welcome')}
            placeholder={t('homeEdit.welcomePlaceholder')}
            rows={4}
            maxLength={WELCOME_LENGTH}
            counter
            value={layout.welcomeText}
            onChange={(event) => onChange({ welcomeText: event.target.value })}
          />
          <FocusSliders hasBanner={hasBanner} {...parts} />
        </div>
      </div>
    </section>
  )
}

const EditorGroup = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className="chedit-group">
    <h3 className="qv-t-label">{title}</h3>
    {children}
  </div>
)

/**
 * Lists both columns in one order. Moving a section past one of the other column changes that
 * order, but not the look of the page, since the grid splits the list by column.
 */
function SectionList({ layout, onChange }: EditorProps) {
  const { t } = useTranslation('community')
  const { sections } = layout
  // Sections without a view get no row but remain in the layout, so patches must be built from the
  // full list and not from these rows.
  const rows = sections.filter(({ id }) => id === 'hero' || id in SECTION_VIEWS)

  // Moves a section by one visible row, which can take several swaps. Take the order hero, voice,
  // X, media, where X has no view: moving media up first swaps it with X, which nobody would see,
  // so the loop goes on and swaps it with voice. The result is hero, media, voice, X.
  function move(id: HomeSection, step: -1 | 1) {
    let next = sections as typeof sections
    let passed: HomeSection | undefined
    do {
      // Read before the swap, and with a fresh index in each round because the section has moved.
      // It is undefined at the end of the list, which ends the loop.
      passed = next[next.findIndex((section) => section.id === id) + step]?.id
      next = [...moveHomeSection(next, id, step)]
    } while (passed && passed !== 'hero' && !(passed in SECTION_VIEWS))
    // Reported once after the loop, so the swaps in between never reach the draft.
    onChange({ sections: next })
  }

  return (
    <EditorGroup title={t('homeEdit.sections')}>
      <ol className="chedit-sections">
        {rows.map(({ id, visible }, index) => {
          const name = t(`home.sections.${id}`)
          return (
            <li key={id}>
              <span className="qv-truncate">{name}</span>
              {id === 'hero' ? (
                <span className="qv-t-caption qv-c-3">{t('homeEdit.pinned')}</span>
              ) : (
                <>
                  <IconButton
                    icon="chevron-up"
                    size="sm"
                    label={t('homeEdit.moveUp', { name })}
                    disabled={index === 0 || rows[index - 1]?.id === 'hero'}
                    onClick={() => move(id, -1)}
                  />
                  <IconButton
                    icon="chevron-down"
                    size="sm"
                    label={t('homeEdit.moveDown', { name })}
                    disabled={index === rows.length - 1}
                    onClick={() => move(id, 1)}
                  />
                </>
              )}
              <Switch
                checked={visible}
                label={t('homeEdit.visible', { name })}
                onCheckedChange={(on) =>
                  onChange({
                    sections: sections.map((section) => (section.id === id ? { ...section, visible: on } : section)),
                  })
                }
              />
            </li>
          )
        })}
      </ol>
    </EditorGroup>
  )
}

function FeaturedPicker({ communityId, layout, onChange }: EditorProps & { communityId: Snowflake }) {
  const { t } = useTranslation('community')
  // Subscribing to the channels refreshes the candidates when one is added, renamed or removed.
  // The rest of the state is read at the time of that refresh.
  const channels = useGatewayStore((state) => state.channels)
  // Others see all of them, so a role preview of the user does not matter here.
  const candidates = useMemo(() => {
    const state = { ...useGatewayStore.getState(), channels, rolePreview: null }
    return channelsInOrder(state, communityId).filter(({ type }) => FEATURED_TYPES.includes(type))
  }, [channels, communityId])
  const chosen = layout.featuredChannelIds

  return (
    <EditorGroup title={t('homeEdit.featured', { count: chosen.length })}>
      <fieldset className="chedit-channels" aria-label={t('homeEdit.featuredLabel')}>
        {candidates.map(({ id, name }) => {
          // At the limit of three, only unchosen lines are disabled, so a place can still be
          // freed. With 1, 2 and 3 chosen, unticking 2 leaves 1 and 3, and ticking 4 then puts it
          // last. That order is also the order of the cards.
          const isChosen = chosen.includes(id)
          return (
            <CheckLine
              key={id}
              label={`#${name}`}
              checked={isChosen}
              disabled={!isChosen && chosen.length >= MAX_FEATURED}
              onChange={() => onChange({ featuredChannelIds: [...toggleFeaturedChannel(chosen, id)] })}
            >
              <span className="qv-truncate">#{name}</span>
            </CheckLine>
          )
        })}
      </fieldset>
      <p className="qv-t-caption qv-c-3">{t('homeEdit.featuredHelp')}</p>
    </EditorGroup>
  )
}

function FocusSliders({ layout, onChange, hasBanner }: EditorProps & { hasBanner: boolean }) {
  const { t } = useTranslation('community')
  const { bannerFocus } = layout
  // Called as a plain function and not used as a component. A component defined in here would be a
  // new type on each render, and React would remount the slider in the middle of a drag.
  const slider = (axis: 'x' | 'y', label: string) => {
    // The layout stores fractions from 0 to 1, and the slider works in whole percent. A stored
    // 0.333 shows as 33, and moving the slider to 40 writes 0.4 for this axis while the other one
    // is copied unchanged.
    const value = Math.round(bannerFocus[axis] * 100)
    return (
      <div className="chedit-slider">
        <span className="qv-t-sm">{label}</span>
        <Slider
          label={label}
          min={0}
          max={100}
          width="100%"
          value={value}
          format={percentText}
          onValueChange={(percent) => onChange({ bannerFocus: { ...bannerFocus, [axis]: percent / 100 } })}
        />
        <span className="qv-t-caption qv-c-3">%{value}</span>
      </div>
    )
  }
  return (
    <EditorGroup title={t('homeEdit.focus')}>
      {hasBanner ? (
        <>
          {slider('x', t('homeEdit.focusX'))}
          {slider('y', t('homeEdit.focusY'))}
          <p className="qv-t-caption qv-c-3">{t('homeEdit.focusHelp')}</p>
        </>
      ) : (
        <p className="qv-t-caption qv-c-3">{t('homeEdit.noBanner')}</p>
      )}
    </EditorGroup>
  )
}
