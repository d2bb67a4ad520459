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
import { trackBackup } from './useImport';

export interface ExportedFile {
  name: string;
  /** In bytes. */
  size: number;
}

/** Files outlive a sign-out, and what another account has written is none of this one's business. */
async function readOwnFile(name: string): Promise<ExportedFile[]> {
  const size = await getFileSize(name);
  if (size === 0) return [{ name, size }];
  const { user_id: writerId } = selectBackupData(tryParse(await getFile(name)));
  return writerId === getUserId() ? [{ name, size }] : [];
}

/** Newest first. Two exports within a second share one file. */
async function readOwnFiles(): Promise<ExportedFile[]> {
  const names = [...new Set(getExportedNames())].reverse();
  const found = await Promise.all(names.map((name) => readOwnFile(name).catch(() => [])));
  return found.flat();
}

/** The account's backup files on this device. */
export function useExportedFiles() {
  const { t } = useTranslation();
  const [files, setFiles] = useState<ExportedFile[]>([]);
  const [isExporting, setIsExporting] = useState(false);

  useEffect(() => {
    void readOwnFiles().then(setFiles);
  }, []);

  const exportFile = async () => {
    trackBackup('export', 'local');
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
