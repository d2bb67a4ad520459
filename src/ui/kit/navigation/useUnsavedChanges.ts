import { useTranslation } from 'react-i18next';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useLeaveGuard } from './useLeaveGuard';

interface UnsavedChanges {
  hasChanges: boolean;
  /** What is on its way to the server can no longer be discarded: the user waits for it. */
  isSaving?: boolean;
  /** Saves and, once that is done, leaves by what the hook returned. */
  save: () => unknown;
  /** Undoes what outlives the screen, before it is left without saving. */
  discard?: () => void;
  title?: string;
  message?: string;
  discardText?: string;
}

/**
 * Asks whoever leaves the screen with unsaved changes: save, discard or stay. Returns what leaves
 * without asking, for after a save.
 */
export function useUnsavedChanges({
  hasChanges,
  isSaving = false,
  save,
  discard,
  title,
  message,
  discardText,
}: UnsavedChanges): () => void {
  const { t } = useTranslation();
  return useLeaveGuard(isSaving || hasChanges, (leave) => {
    if (isSaving) return void toast(t('正在保存...'), { id: 'saving' });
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
