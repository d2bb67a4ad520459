import type { MomentItem } from '@/model';
import { files } from '@/platform/files';
import { reportServerProgress } from '../runWithServerIdleTimeout';
import { selectBackupData, type BackupMoments } from './backupData';
import { deleteFile, getFile, getFilePath } from './exportFiles';
import { replaceInChunks } from './replaceInChunks';

let downloadCount = 0;

/**
 * Thrown if a cloud backup was deleted or is corrupt. Downloading the backup again would fail, too.
 */
export class UnusableBackupError extends Error {}

function parseBackupJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // Do not pass on the parser's error: its message may contain parts of the user's moments.
    throw new UnusableBackupError('The backup is no JSON');
  }
}

/** Downloads a backup and returns its text. Deletes the temporary file. */
export async function downloadBackup(url: string): Promise<string> {
  // Use a new file for each download. An earlier download may still be running, even one of another
  // account, and would replace the file's content.
  downloadCount += 1;
  const temporaryFile = `cloudBackup${downloadCount}.json`;
  try {
    const path = getFilePath(temporaryFile);
    const { status } = await files.download(url, path, reportServerProgress);
    if (status === 404 || status === 410) throw new UnusableBackupError('The backup is gone');
    if (status !== 200) throw new Error('The backup could not be downloaded');
    return await getFile(temporaryFile);
  } finally {
    // A failed deletion is harmless: after a restart, `downloadCount` begins at 0 again, so a later
    // download overwrites the file.
    await deleteFile(temporaryFile).catch(() => undefined);
  }
}

/**
 * Reads the moments (posts) from the text of a backup, for the account `accountId`. Resolves to
 * undefined if the backup contains none, and rejects with `UnusableBackupError` if it is corrupt.
 */
export async function readBackupMoments(
  backupJson: string,
  accountId: string,
): Promise<BackupMoments | undefined> {
  const { user_id: writerId, moments: json } = selectBackupData(parseBackupJson(backupJson));
  if (!json) return undefined;
  // If another account has written the backup, replace its user id everywhere in the moments. User
  // ids are UUIDs, so they do not occur by chance in what users have written.
  const isFromOtherAccount = !!writerId && writerId !== accountId;
  const momentsJson = isFromOtherAccount
    ? await replaceInChunks(json, [{ oldId: writerId, newId: accountId }])
    : json;
  const moments = parseBackupJson(momentsJson);
  if (!Array.isArray(moments)) throw new UnusableBackupError('Invalid moments in the backup');
  // Do not check the moments themselves, because the app has written them.
  return { moments: moments as MomentItem[], momentsJson };
}
