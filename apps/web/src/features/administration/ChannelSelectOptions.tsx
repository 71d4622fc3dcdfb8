import type { Channel, Snowflake } from '@kelva/contract/records'

interface ChannelSelectOptionsProps {
  channels: readonly Channel[]
  value: Snowflake | null
  noneLabel: string
  /** Names a chosen channel that is not listed: the user may not see it, or it has become one of another type. */
  hiddenLabel: string
}

/** The options of a drop-down in which one of a community's channels is chosen, or none. */
export function ChannelSelectOptions({ channels, value, noneLabel, hiddenLabel }: ChannelSelectOptionsProps) {
  return (
    <>
      <option value="">{noneLabel}</option>
      {value && !channels.some(({ id }) => id === value) && <option value={value}>{hiddenLabel}</option>}
      {channels.map(({ id, type, name }) => (
        <option key={id} value={id}>
          {type === 'VOICE' || type === 'STAGE' ? name : `# ${name ?? ''}`}
        </option>
      ))}
    </>
  )
}
