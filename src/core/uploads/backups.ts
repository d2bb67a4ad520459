import { apiClient } from '../api';
import { getUploadToken, uploadToStorage, type StoredFile } from './upload';

const removeNullFields = (file: StoredFile): Partial<StoredFile> =>
  Object.fromEntries(Object.entries(file).filter(([, value]) => value !== null));

/**
 * Uploads a backup file and adds it to the account. Stops without an error as soon as `stillValid`
 * returns false, so that the backup is not added to another user's account. Rejects if the upload
 * fails.
 */
export async function uploadJson(uri: string, stillValid = () => true): Promise<void> {
  if (!stillValid()) return;
  const token = await getUploadToken('OTHER');
  if (!stillValid()) return;
  const reply = await uploadToStorage(
    { uri, name: 'backup.json', mimeType: 'application/json' },
    token,
  );
  if (!stillValid()) return;
  if (!reply.success) throw new Error('The storage refused the backup');
  await apiClient.post('/v1/files/manage/upload', removeNullFields(reply.file));
}

export interface BackupFile {
  url: string;
  /** An ISO date and time. */
  createdAt: string;
}

/** Fetches the account's backup files, newest first. */
export const getUploadedFiles = (): Promise<{ files: BackupFile[] }> =>
  apiClient.get('/v1/files/query/paginate');
