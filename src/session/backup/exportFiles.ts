import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { formatTime } from '@/core/i18n/formatTime';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { files } from '@/platform/files';
import { readBackupData } from './backupData';

/*
 * Backup files that the user exports to this device. They are in the documents directory, and a list
 * of their names is stored (the "exported names").
 */

const EXPORTED_FILE_NAMES_KEY = STORAGE_KEYS.SYNC_DATA_FILE_NAME;

export const getFilePath = (name: string): string => files.documentsDirectory + name;

/**
 * Reads the text of a file in the documents directory. If `inDocuments` is false, `name` is the full
 * path of a file in any directory.
 */
export const getFile = (name: string, inDocuments = true): Promise<string> =>
  files.readText(inDocuments ? getFilePath(name) : name);

/** Returns the size in bytes, or 0 if the file does not exist or cannot be read. */
export async function getFileSize(name: string): Promise<number> {
  try {
    const { size } = await files.getInfo(getFilePath(name));
    return size ?? 0;
  } catch (error) {
    logger.error('获取文件大小失败:', error);
    return 0;
  }
}

export const deleteFile = (name: string): Promise<void> => files.delete(getFilePath(name));

/**
 * Writes the data to a JSON file in the documents directory. Returns the file's name, which is the
 * current time. A second file within the same second replaces the first.
 */
export async function generateJsonFile(data: object): Promise<string> {
  const name = `${formatTime(new Date(), 'YYYY-MM-DD_HH-mm-ss')}.json`;
  await files.writeText(getFilePath(name), JSON.stringify(data, null, 2));
  return name;
}

/** Returns the names of the files that were exported on this device, oldest first. */
export function getExportedNames(): string[] {
  const text = SyncStorage.getItem(EXPORTED_FILE_NAMES_KEY);
  if (!text) return [];
  const names = tryParse(text);
  // Early app versions stored a single file name, not a JSON list, so return this name.
  if (!Array.isArray(names)) return [text];
  // Two exports within one second write the same file, so remove duplicate names.
  return [...new Set(names.filter((name) => typeof name === 'string'))];
}

const storeExportedFileNames = (names: string[]) =>
  SyncStorage.trySetItem(EXPORTED_FILE_NAMES_KEY, JSON.stringify(names));

/**
 * Writes a backup to a new file on this device. The backup contains the moments (posts in the feed)
 * and the user id. Returns the file's name.
 */
export async function exportAllData(data = readBackupData()): Promise<string> {
  const fileName = await generateJsonFile(data);
  storeExportedFileNames([...getExportedNames(), fileName]);
  return fileName;
}

/** Deletes an exported file in the background, and removes its name from the stored list. */
export function deleteExportedName(name: string): void {
  // Ignore a failure, because a remaining file only takes up space.
  deleteFile(name).catch(() => undefined);
  storeExportedFileNames(getExportedNames().filter((exported) => exported !== name));
}
