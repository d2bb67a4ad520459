import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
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
import { trackBackupPress } from './useMomentsImport';

export interface ExportedFile {
  name: string;
  /** Size of the file in bytes. */
  size: number;
}

/**
 * Whether this account has exported the file. Files of other accounts stay on the device after a
 * sign-out.
 */
async function isFileOfThisAccount({ name, size }: ExportedFile): Promise<boolean> {
  // Include missing files, so that the user can delete their names from the list.
  if (size === 0) return true;
  const text = await getFile(name);
  const { user_id: writerId } = selectBackupData(tryParse(text));
  return writerId === getUserId();
}

/** Reads the exported files of this account, newest first. Leaves out files that cannot be read. */
async function readFilesOfThisAccount(): Promise<ExportedFile[]> {
  // Two exports within the same second write to the same file, so remove duplicate names.
  const names = [...new Set(getExportedNames())].reverse();
  const files = await Promise.all(
    names.map(async (name) => ({ name, size: await getFileSize(name) })),
  );
  const areOwn = await Promise.all(
    files.map((file) => isFileOfThisAccount(file).catch(() => false)),
  );
  return files.filter((_, index) => areOwn[index]);
}

/** Returns the account's backup files on this device, with functions to export and delete them. */
export function useExportedFiles() {
  const { t } = useTranslation();
  const [files, setFiles] = useState<ExportedFile[]>([]);
  const [isExporting, setIsExporting] = useState(false);

  useEffect(() => {
    void readFilesOfThisAccount().then(setFiles);
  }, []);

  const exportFile = async () => {
    trackBackupPress('export', 'local');
    setIsExporting(true);
    try {
      const name = await exportAllData();
      const file = { name, size: await getFileSize(name) };
      setFiles((shown) => (shown.some((other) => other.name === name) ? shown : [file, ...shown]));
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
