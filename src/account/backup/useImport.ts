import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useScreenWork } from '@/ui/kit';
import { useReloadLocalData } from './useReloadLocalData';

/** Long enough to read that it went well. */
const READING_TIME = 1000;

/** Counts a press that exports or imports moments. */
export const trackBackup = (action: 'export' | 'import', type: 'cloud' | 'local'): void =>
  sensorTrack.click(`${action}_chat_history_click`, { content_add_info: { type } });

/**
 * Asks before a backup replaces the moments. `bringIn` answers whether it did; false says that the
 * account has changed, which needs no word.
 */
export function useImport() {
  const { t } = useTranslation();
  const reload = useReloadLocalData();
  const begin = useScreenWork();

  const run = async (bringIn: () => Promise<boolean>) => {
    const { isHere } = begin();
    try {
      if (!(await bringIn())) return;
      toast.success(t('导入成功'));
      setTimeout(() => {
        if (isHere()) reload();
      }, READING_TIME);
    } catch (error) {
      logger.error('导入动态失败:', error);
      tellOnce(error, t('导入失败'));
    }
  };

  return (question: string, bringIn: () => Promise<boolean>): void =>
    showAlert(question, t('将使用备份中的动态替换本地动态，导入后不可撤销'), [
      { text: t('取消'), style: 'cancel' },
      { text: t('确认导入'), style: 'destructive', onPress: () => void run(bringIn) },
    ]);
}
