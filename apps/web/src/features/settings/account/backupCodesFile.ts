export const BACKUP_CODES_FILE = 'kelva-yedek-kodlar.txt'

/** The text of the file with the backup codes. Each code has its own line. */
export const backupCodesText = (username: string, codes: readonly string[]): string =>
  [`KELVA yedek kodları — @${username}`, '', ...codes, ''].join('\n')
