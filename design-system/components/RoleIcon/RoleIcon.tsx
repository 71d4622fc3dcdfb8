import './RoleIcon.css'

/** The icon of a role, beside the name of somebody who has it. */
export function RoleIcon({ icon, size = 16 }: { icon: { src: string; label: string }; size?: number }) {
  return (
    <img
      className="qv-role-icon"
      src={icon.src}
      alt={icon.label}
      title={icon.label}
      width={size}
      height={size}
      loading="lazy"
      decoding="async"
      draggable={false}
      data-testid="role-icon"
    />
  )
}
