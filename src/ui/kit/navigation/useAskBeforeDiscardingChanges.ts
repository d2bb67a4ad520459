import { useTranslation } from 'react-i18next';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useLeaveGuard } from './useLeaveGuard';

interface AskBeforeDiscardingChangesOptions {
  hasChanges: boolean;
  /**
   * Whether the changes are being saved. During that time, the user cannot discard them and has to
   * wait.
   */
  isSaving?: boolean;
  /**
   * Saves the changes, and handles all errors. To leave the screen afterwards, call the function
   * that `useAskBeforeDiscardingChanges` returns.
   */
  save: () => unknown;
  /** Called when the user leaves without saving, for example to end an analytics session. */
  discard?: () => void;
  title?: string;
  message?: string;
  discardText?: string;
}

/**
 * Asks users who leave the screen with unsaved changes whether to save, discard or stay. Returns a
 * function that leaves without asking, to be called after saving.
 */
export function useAskBeforeDiscardingChanges({
  hasChanges,
  isSaving = false,
  save,
  discard,
  title,
  message,
  discardText,
}: AskBeforeDiscardingChangesOptions): () => void {
  const { t } = useTranslation();
  return useLeaveGuard(isSaving || hasChanges, (leave) => {
    if (isSaving) {
      toast(t('正在保存...'), { id: 'saving' });
      return;
    }
    showAlert(title ?? t('未保存的修改'), message ?? t('您有未保存的修改，是否保存？'), [
      { text: t('保存'), style: 'destructive', onPress: () => void save() },
      {
        text: discardText ?? t('放弃修改'),
        onPress: () => {
          discard?.();
          leave();
        },
      },
      { text: t('取消'), style: 'cancel' },
    ]);
  });
}
