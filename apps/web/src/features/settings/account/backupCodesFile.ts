export const BACKUP_CODES_FILE = 'kelva-yedek-kodlar.txt'

/** What the file with the backup codes says. Each code has a line of its own. */
export const backupCodesText = (username: string, codes: readonly string[]): string =>
  [`KELVA yedek kodları — @${username}`, '', ...codes, ''].join('\n')
