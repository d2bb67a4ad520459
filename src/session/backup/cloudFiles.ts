import type { MomentItem } from '@/model';
import { files } from '@/platform/files';
import { selectBackupData } from './backupData';
import { reportServerProgress } from '../signOut/runWithServerIdleTimeout';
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
 * If another account has written the backup, replaces its user id with `accountId` everywhere in
 * the moments. User ids are UUIDs, so they do not occur by chance in what users have written.
 */
export async function extractMomentsJson(
  text: string,
  accountId: string,
): Promise<string | undefined> {
  const { user_id: writerId, moments } = selectBackupData(parseBackupJson(text));
  const isFromOtherAccount = !!writerId && writerId !== accountId;
  return moments && isFromOtherAccount
    ? replaceInChunks(moments, [{ oldId: writerId, newId: accountId }])
    : moments;
}

/**
 * Parses the moments in a backup. Throws if the text is not a list. Does not check the moments
 * themselves, because the app has written them.
 */
export function parseBackupMoments(text: string): MomentItem[] {
  const moments = parseBackupJson(text);
  if (!Array.isArray(moments)) throw new UnusableBackupError('Invalid moments in the backup');
  return moments as MomentItem[];
}
