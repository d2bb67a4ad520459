import { i18n } from '@/core/i18n';
import type { MomentItem } from '@/model';
import { files } from '@/platform/files';
import { selectBackupData } from './backupData';
import { deleteFile, getFile, getFilePath } from './exportFiles';
import { replaceInChunks } from './replaceInChunks';

const COPY = 'cloudBackup.json';

/** The backup is gone or damaged, and will be the next time too. */
export class UselessBackup extends Error {}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // The parser's own message may quote the moments.
    throw new UselessBackup('The backup is no JSON');
  }
}

/** Whether a backup came later. It rejects when the time cannot be read. */
export function isNewer(createdAt: string, than: number): boolean {
  const time = Date.parse(createdAt);
  if (!Number.isFinite(time)) throw new Error(i18n.t('恢复失败'));
  return time > than;
}

/** The text of a backup, of which no file stays behind. */
export async function downloadBackup(url: string): Promise<string> {
  try {
    const { status } = await files.download(url, getFilePath(COPY));
    if (status === 404 || status === 410) throw new UselessBackup('The backup is gone');
    if (status !== 200) throw new Error('The backup could not be downloaded');
    return await getFile(COPY);
  } finally {
    await deleteFile(COPY).catch(() => undefined);
  }
}

/** The moments of a backup's text as this account has them, also when another one wrote it. */
export async function readBackupMoments(
  text: string,
  accountId: string,
): Promise<string | undefined> {
  const { user_id: writerId, moments } = selectBackupData(parse(text));
  const isForeign = !!writerId && writerId !== accountId;
  return moments && isForeign
    ? replaceInChunks(moments, [{ oldId: writerId, newId: accountId }])
    : moments;
}

export function parseBackupMoments(text: string): MomentItem[] {
  const moments = parse(text);
  if (!Array.isArray(moments)) throw new UselessBackup('Invalid moments in the backup');
  return moments as MomentItem[];
}
