import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useLeaveGuard } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

interface MemoryLeaveGuardOptions {
  hasChanges: boolean;
  /** While the changes are being saved, the user cannot leave the screen. */
  isSaving: boolean;
  save: () => Promise<void>;
}

/**
 * Asks users who leave the screen with unsaved memories whether to save them. Returns a function
 * that closes the screen without asking, to be called after a save.
 */
export function useMemoryLeaveGuard({ hasChanges, isSaving, save }: MemoryLeaveGuardOptions) {
  // More memories may load while the user decides whether to save, so call the latest `save`.
  const callbacks = useStableCallbacks({ save });
  return useLeaveGuard(hasChanges || isSaving, (leave) => {
    if (isSaving) {
      toast(i18n.t('正在保存...'), { id: 'saving' });
      return;
    }
    showAlert(i18n.t('未保存的修改'), i18n.t('您有未保存的修改，是否保存？'), [
      { text: i18n.t('放弃修改'), style: 'destructive', onPress: leave },
      { text: i18n.t('取消'), style: 'cancel' },
      { text: i18n.t('保存'), onPress: () => void callbacks.save() },
    ]);
  });
}
