import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile';
import { toast } from '@/platform/toast';
import {
  deleteExportedName,
  exportAllData,
  getExportedNames,
  getFile,
  getFileSize,
  selectBackupData,
} from '@/session';

export interface ExportedFile {
  name: string;
  /** In bytes. */
  size: number;
}

/**
 * Resolves to undefined if the exported file is unreadable or belongs to another account. Never
 * rejects.
 */
async function readExportedFileOfAccount(name: string): Promise<ExportedFile | undefined> {
  try {
    const size = await getFileSize(name);
    // A size of 0 means that the file is missing. Still return its name, so that the user can remove
    // it from the list.
    if (size === 0) return { name, size };
    const text = await getFile(name);
    const { user_id: writerId } = selectBackupData(tryParse(text));
    return writerId === getUserId() ? { name, size } : undefined;
  } catch (error) {
    logger.error('读取导出文件失败:', error);
    return undefined;
  }
}

/** Reads the exported files of this account, newest first. Never rejects. */
async function readExportedFilesOfAccount(): Promise<ExportedFile[]> {
  const files: ExportedFile[] = [];
  // Read one file at a time, because all files together may need too much memory.
  for (const name of getExportedNames().reverse()) {
    const file = await readExportedFileOfAccount(name);
    if (file) files.push(file);
  }
  return files;
}

/** Joins two lists without duplicate files. */
const mergeFileLists = (newer: ExportedFile[], older: ExportedFile[]): ExportedFile[] => [
  ...newer,
  ...older.filter(({ name }) => !newer.some((file) => file.name === name)),
];

/** Returns the account's backup files on this device, with functions to export and delete them. */
export function useExportedFiles() {
  const { t } = useTranslation();
  const [files, setFiles] = useState<ExportedFile[]>([]);
  const [isExporting, setIsExporting] = useState(false);

  useEffect(() => {
    const showStoredFiles = async () => {
      const storedFiles = await readExportedFilesOfAccount();
      // Keep files that the user exported while the stored files were being read.
      setFiles((exportedSince) => mergeFileLists(exportedSince, storedFiles));
    };
    void showStoredFiles();
  }, []);

  const exportFile = async () => {
    sensorTrack.click('export_chat_history_click', { content_add_info: { type: 'local' } });
    setIsExporting(true);
    try {
      const name = await exportAllData();
      const file = { name, size: await getFileSize(name) };
      setFiles((shown) => mergeFileLists([file], shown));
      toast.success(t('导出成功'));
    } catch (error) {
      logger.error('导出到本地失败:', error);
      toast.error(t('备份失败'));
    } finally {
      setIsExporting(false);
    }
  };

  const deleteFile = (name: string) => {
    deleteExportedName(name);
    setFiles((shown) => shown.filter((file) => file.name !== name));
    toast.success(t('删除成功'));
  };

  return { files, isExporting, exportFile, deleteFile };
}
