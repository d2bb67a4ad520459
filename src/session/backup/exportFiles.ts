import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { formatTime } from '@/core/i18n/formatTime';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { files } from '@/platform/files';
import { BACKUP_STORAGE_KEYS } from './backupData';

const NAMES_KEY = STORAGE_KEYS.SYNC_DATA_FILE_NAME;

export const getFilePath = (name: string): string => files.documentsDirectory + name;

/** The text of a file in the documents directory, or at a full path. */
export const getFile = (name: string, inDocuments = true): Promise<string> =>
  files.readText(inDocuments ? getFilePath(name) : name);

/** In bytes; 0 when there is no such file. */
export async function getFileSize(name: string): Promise<number> {
  try {
    return (await files.getInfo(getFilePath(name))).size ?? 0;
  } catch (error) {
    logger.error('获取文件大小失败:', error);
    return 0;
  }
}

export const deleteFile = (name: string): Promise<void> => files.delete(getFilePath(name));

/** Writes the data into the documents directory and answers the file's name. */
export async function generateJsonFile(data: object): Promise<string> {
  const name = `${formatTime(new Date(), 'YYYY-MM-DD_HH-mm-ss')}.json`;
  await files.writeText(getFilePath(name), JSON.stringify(data, null, 2));
  return name;
}

/** The files that were exported on this device, oldest first. */
export function getExportedNames(): string[] {
  const text = SyncStorage.getItem(NAMES_KEY);
  if (!text) return [];
  const names = tryParse(text);
  // Earlier versions kept the name of one file as it was.
  return Array.isArray(names) ? names : [text];
}

const storeNames = (names: string[]) => SyncStorage.note(NAMES_KEY, JSON.stringify(names));

/** Writes what the account has on this device only into a new file and answers its name. */
export async function exportAllData(): Promise<string> {
  const texts = BACKUP_STORAGE_KEYS.map((key) => [key, SyncStorage.getItem(key)]);
  const name = await generateJsonFile(
    Object.fromEntries(texts.filter(([, text]) => text !== null)),
  );
  storeNames([...getExportedNames(), name]);
  return name;
}

export function deleteExportedName(name: string): void {
  deleteFile(name).catch(() => undefined);
  storeNames(getExportedNames().filter((exported) => exported !== name));
}
