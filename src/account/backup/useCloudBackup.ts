import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getUserId, useProfile } from '@/core/profile';
import { queryKeys } from '@/core/query';
import { getUploadedFiles } from '@/core/uploads';
import { toast } from '@/platform/toast';
import { hasMoments, uploadMoments } from '@/session';
import { restoreFromCloud } from '../afterSignIn/cloudBackup';
import { trackBackup, useImport } from './useImport';

/** The moments in the cloud: the newest backup, a new one, and the way back from it. */
export function useCloudBackup() {
  const { t } = useTranslation();
  const { id } = useProfile().profile;
  const askToImport = useImport();
  const [isBusy, setIsBusy] = useState(false);
  const { data, isLoadingError, refetch } = useQuery({
    queryKey: [queryKeys.uploadedFiles],
    queryFn: getUploadedFiles,
  });

  const backUp = async () => {
    trackBackup('export', 'cloud');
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
      tellOnce(error, t('备份失败'));
    } finally {
      setIsBusy(false);
    }
  };

  const bringIn = async () => {
    setIsBusy(true);
    try {
      const isRestored = await restoreFromCloud(id, true);
      // Nothing to restore although there are backups: none of them has moments.
      if (!isRestored && getUserId() === id) throw new Error('No backup has moments');
      return isRestored;
    } finally {
      setIsBusy(false);
    }
  };

  const importLatest = () => {
    trackBackup('import', 'cloud');
    askToImport(t('从{{source}}导入数据？', { source: t('云端') }), bringIn);
  };

  return {
    latest: data?.files[0],
    /** There may be a backup all the same. */
    isUnknown: isLoadingError,
    readAgain: () => void refetch(),
    isBusy,
    backUp,
    importLatest,
  };
}
