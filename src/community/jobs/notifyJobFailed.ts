import { i18n } from '@/core/i18n';
import type { CommunityJob } from '@/model';
import { toast } from '@/platform/toast';

export function notifyJobFailed(target: CommunityJob['target']): void {
  toast.error(
    target === 'comments' ? i18n.t('生成失败，请稍后重试') : i18n.t('社群更新失败，请稍后再试'),
  );
}
