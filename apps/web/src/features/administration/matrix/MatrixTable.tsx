/*
 * Draws the permission matrix: a column for each role, a row for each permission, and a table body
 * for each permission group. The caller supplies finished cells, which name the reason for a
 * state, and a predicate that says which permissions the search leaves visible. A reason is turned
 * into a glyph and a shared text, and both end up in the mark of the cell. Searching only toggles
 * the hidden attribute on rows and groups, while the memoized head and cells keep their output as
 * long as their props keep their identity.
 */
import { PERMISSION_GROUP_LABELS, PERMISSION_GROUP_ORDER, PERMISSION_INFO } from '@kelva/contract/permissionInfo'
import type { PermissionName } from '@kelva/contract/permissions'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Icon, type IconName } from '@kelva/ui'
import { type CSSProperties, memo, useMemo } from 'react'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsSectionLink } from '../../../shell/settingsKit'
import type { SectionProps } from '../sections'
import { CELL_KINDS, type CellGlyph, type CellSource, type MatrixRole, type MatrixRow } from './permissionMatrix'
import '../permissions/permissions.css'
import './matrix.css'

/**
 * An overwrite has the same icon as a plain grant, and a denial the same as an implicit loss; the
 * class name built from the glyph tells them apart. With null the mark is still rendered, just
 * without an icon.
 */
const GLYPH_ICONS: Record<CellGlyph, IconName | null> = {
  admin: 'admin',
  allow: 'check',
  'ow-allow': 'check',
  'ow-deny': 'close',
  implicit: 'close',
  none: null,
}

interface CellMarkProps {
  glyph: CellGlyph
  /** The text of the mark; without one it is decoration. */
  label?: string
}

/**
 * With a label the mark is an image with an accessible name; without one it is hidden from
 * assistive technology, which suits places where the text stands beside it, such as the legend.
 */
export function CellMark({ glyph, label }: CellMarkProps) {
  const icon = GLYPH_ICONS[glyph]
  return (
    <span
      className={`perm-glyph perm-glyph--${glyph}`}
      title={label}
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
    >
      {icon && <Icon name={icon} size={14} stroke={2.2} />}
    </span>
  )
}

/**
 * One finished sentence for each reason, giving the state and where it comes from.
 */
type CellTexts = Readonly<Record<CellSource, string>>

/** Thousands of cells share these few texts. */
function useCellTexts(): CellTexts {
  const { t } = useCommunitySettingsI18n()
  // The result must keep its identity between renders. It is a prop of each memoized row, so a new
  // object at every render would draw all cells again while somebody types.
  return useMemo(() => {
    const text = (source: CellSource) =>
      t('permissionsMatrix.cell', {
        state: t(CELL_KINDS[source].isAllowed ? 'permissionsMatrix.allowed' : 'permissionsMatrix.denied'),
        source: t(`permissionsMatrix.sources.${source}`),
      })
    const sources = Object.keys(CELL_KINDS) as CellSource[]
    // Object.fromEntries loses the key type. The cast holds because the keys come from CELL_KINDS
    // itself, so a reason added there gets its entry here.
    return Object.fromEntries(sources.map((source) => [source, text(source)])) as Record<CellSource, string>
  }, [t])
}

interface MatrixTableProps extends SectionProps {
  /** The accessible name of the table. */
  scope: string
  /**
   * Must be in the same order as the cells of each row, because a cell is matched to its role by
   * position alone.
   */
  roles: readonly MatrixRole[]
  rows: readonly MatrixRow[]
  /**
   * Asked several times for a row in one render: for its group, for the row itself and for the
   * message that nothing was found. It should be cheap.
   */
  isShown: (name: PermissionName) => boolean
}

export function MatrixTable({ communityId, scope, roles, rows, isShown }: MatrixTableProps) {
  const { t, lang } = useCommunitySettingsI18n()
  const texts = useCellTexts()
  // Hidden rows stay rendered: hundreds of roles have thousands of cells, too many to create again at every letter.
  return (
    <div className="perm-matrix">
      <table style={{ '--perm-roles': roles.length } as CSSProperties}>
        <caption className="qv-sr">{t('permissionsMatrix.caption', { scope })}</caption>
        <MatrixHead communityId={communityId} roles={roles} />
        {PERMISSION_GROUP_ORDER.map((group) => {
          // Rows keep their given order within a group. A group without any rows, as can happen
          // for a channel type with fewer permissions, is hidden too, since some() is false for an
          // empty list.
          const members = rows.filter(({ name }) => PERMISSION_INFO[name].group === group)
          return (
            <tbody key={group} hidden={!members.some(({ name }) => isShown(name))}>
              <tr>
                <th scope="colgroup" colSpan={roles.length + 1} className="perm-matrix-group">
                  <span className="qv-t-micro qv-c-3">{PERMISSION_GROUP_LABELS[group][lang]}</span>
                </th>
              </tr>
              {members.map(({ name, cells }) => (
                <tr key={name} hidden={!isShown(name)}>
                  <PermissionCells name={name} cells={cells} texts={texts} />
                </tr>
              ))}
            </tbody>
          )
        })}
      </table>
      {!rows.some(({ name }) => isShown(name)) && (
        <p className="qv-t-sm qv-c-3 perm-matrix-none">{t('permissionsMatrix.noResults')}</p>
      )}
    </div>
  )
}

/**
 * Takes no part in the search, so with the same community and roles array it is not drawn again
 * when the predicate changes.
 */
const MatrixHead = memo(function MatrixHead({ communityId, roles }: Pick<MatrixTableProps, 'communityId' | 'roles'>) {
  const { t } = useCommunitySettingsI18n()
  return (
    <thead>
      <tr>
        <th scope="col">{t('permissionsMatrix.permission')}</th>
        {roles.map(({ id, name, color }) => (
          <th key={id} scope="col" title={t('permissionsMatrix.editRole', { name })}>
            <SettingsSectionLink communityId={communityId} section="roles" className="perm-matrix-role">
              <i style={{ background: roleColorVar(color, 'var(--role-slate)') }} />
              <span>{name}</span>
            </SettingsSectionLink>
          </th>
        ))}
      </tr>
    </thead>
  )
})

/**
 * Renders the cells without their row element. The row belongs to the table, which can thus change
 * its hidden attribute without touching the memoized cells. Passing the visibility in as a prop
 * would undo that. Columns are keyed by index because a cell has no identity besides its position.
 */
const PermissionCells = memo(function PermissionCells({ name, cells, texts }: MatrixRow & { texts: CellTexts }) {
  const { t, lang } = useCommunitySettingsI18n()
  // The computed key picks the entry for the current language, which holds the label.
  const { dangerous, [lang]: words } = PERMISSION_INFO[name]
  const warning = t('permissionsMatrix.dangerous')
  return (
    <>
      <th scope="row">
        <span className="perm-matrix-name">
          {words.label}
          {dangerous && (
            <span role="img" aria-label={warning} title={warning} className="perm-danger">
              <Icon name="warning" size={13} />
            </span>
          )}
        </span>
      </th>
      {cells.map((source, column) => (
        <td key={column}>
          <CellMark glyph={CELL_KINDS[source].glyph} label={texts[source]} />
        </td>
      ))}
    </>
  )
})
