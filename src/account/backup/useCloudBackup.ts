import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { useProfile } from '@/core/profile';
import { queryKeys } from '@/core/query';
import { getUploadedFiles } from '@/core/uploads';
import { toast } from '@/platform/toast';
import { hasMoments, uploadMoments } from '@/session';
import { restoreFromCloud } from '../afterSignIn/cloudBackup';
import { trackBackupPress, useMomentsImport, type MomentsImportOutcome } from './useMomentsImport';

/**
 * Loads the newest cloud backup of the moments. Returns functions that create and restore backups.
 */
export function useCloudBackup() {
  const { t } = useTranslation();
  const { id } = useProfile().profile;
  const askToImport = useMomentsImport();
  const [isBusy, setIsBusy] = useState(false);
  const { data, isLoadingError, refetch } = useQuery({
    queryKey: [queryKeys.uploadedFiles],
    queryFn: getUploadedFiles,
  });

  const backUp = async () => {
    trackBackupPress('export', 'cloud');
    if (!hasMoments()) {
      toast(t('暂无动态'));
      return;
    }
    setIsBusy(true);
    try {
      await uploadMoments();
      toast.success(t('已成功备份到云端'));
      await refetch();
    } catch (error) {
      logger.error('备份到云端失败:', error);
      showErrorToast(error, t('备份失败'));
    } finally {
      setIsBusy(false);
    }
  };

  const restoreLatest = async (): Promise<MomentsImportOutcome> => {
    setIsBusy(true);
    try {
      const outcome = await restoreFromCloud(id, true);
      if (outcome === 'noBackup') throw new Error('No backup has moments');
      return outcome === 'restored' ? 'imported' : 'accountChanged';
    } finally {
      setIsBusy(false);
    }
  };

  const importLatest = () => {
    trackBackupPress('import', 'cloud');
    askToImport(t('从{{source}}导入数据？', { source: t('云端') }), restoreLatest);
  };

  return {
    latest: data?.files[0],
    /**
     * Whether the list of backups could not be loaded. It is then unknown whether a backup exists.
     */
    hasLoadFailed: isLoadingError,
    reload: () => void refetch(),
    isBusy,
    backUp,
    importLatest,
  };
}
