import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { useProfile } from '@/core/profile';
import { queryKeys } from '@/core/query';
import { getUploadedFiles } from '@/core/uploads';
import { toast } from '@/platform/toast';
import { canBackUpMoments, uploadMoments } from '@/session';
import { restoreMomentsFromNewestBackup } from '../afterSignIn/cloudBackup';
import { useMomentsImport } from './useMomentsImport';

/**
 * Loads the newest cloud backup of the moments (posts). Returns functions that create and restore
 * backups.
 */
export function useCloudBackup() {
  const { t } = useTranslation();
  const { id } = useProfile().profile;
  const { askToImport, isImporting } = useMomentsImport();
  const [isBackingUp, setIsBackingUp] = useState(false);
  const { data, isLoadingError, refetch } = useQuery({
    queryKey: [queryKeys.uploadedFiles],
    queryFn: getUploadedFiles,
  });
  // The server returns the newest backup first.
  const latest = data?.files[0];

  const uploadAndReload = async () => {
    setIsBackingUp(true);
    try {
      const isUploaded = await uploadMoments();
      // The upload was cancelled, because the account has changed. The new user needs no message.
      if (!isUploaded) return;
      toast.success(t('已成功备份到云端'));
      await refetch();
    } catch (error) {
      logger.error('备份到云端失败:', error);
      showErrorToast(error, t('备份失败'));
    } finally {
      setIsBackingUp(false);
    }
  };

  const backUp = async () => {
    sensorTrack.click('export_chat_history_click', { content_add_info: { type: 'cloud' } });
    if (canBackUpMoments()) await uploadAndReload();
    else toast(t('暂无动态'));
  };

  const importLatest = () => {
    sensorTrack.click('import_chat_history_click', { content_add_info: { type: 'cloud' } });
    askToImport(t('从{{source}}导入数据？', { source: t('云端') }), () =>
      restoreMomentsFromNewestBackup(id),
    );
  };

  return {
    latest,
    /**
     * Whether the list of backups could not be loaded. It is then unknown whether a backup exists.
     */
    hasLoadFailed: isLoadingError,
    reload: () => void refetch(),
    /** While this is true, cover the screen, so that the user cannot start anything else. */
    isBusy: isBackingUp || isImporting,
    backUp,
    importLatest,
  };
}
