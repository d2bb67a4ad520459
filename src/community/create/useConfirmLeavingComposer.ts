import { useTranslation } from 'react-i18next';
import { showAlert, type AlertButton } from '@/platform/alert';
import { goBackOrToTabs } from '@/ui/kit';

interface LeaveComposerOptions {
  /** Whether the draft is saved after each change, so that the user can continue later. */
  isDraftSaved: boolean;
  /** Deletes the draft with its image. */
  discardDraft: () => void;
}

/**
 * Returns a function for the back button in the header. The function asks the user whether to keep
 * the draft, and then leaves the screen.
 *
 * The system's back button and the swipe gesture skip this question. The draft is then kept if
 * `isDraftSaved` is true, and lost otherwise.
 */
export function useConfirmLeavingComposer({
  isDraftSaved,
  discardDraft,
}: LeaveComposerOptions): () => void {
  const { t } = useTranslation();
  const discardButton: AlertButton = {
    text: t('放弃修改'),
    onPress: () => {
      discardDraft();
      goBackOrToTabs();
    },
  };
  const cancelButton: AlertButton = { text: t('取消'), style: 'cancel' };

  return () => {
    if (!isDraftSaved) {
      showAlert(t('未保存的修改'), undefined, [discardButton, cancelButton]);
      return;
    }
    showAlert(t('未保存的修改'), t('您有未保存的修改，是否保存？'), [
      // The draft is already saved, so this button just leaves the screen. Nothing is deleted: the
      // style `destructive` only makes the button red, except on Android.
      { text: t('保存'), style: 'destructive', onPress: goBackOrToTabs },
      discardButton,
      cancelButton,
    ]);
  };
}
