import { useTranslation } from 'react-i18next';
import { showAlert } from '@/platform/alert';
import { goBackOrToTabs } from '@/ui/kit';

/**
 * Returns a function for the back button in the header. The function asks the user whether to keep
 * the draft, and then leaves the screen.
 */
export function useConfirmLeavingComposer(deleteDraft: () => void): () => void {
  const { t } = useTranslation();
  return () =>
    showAlert(t('未保存的修改'), t('您有未保存的修改，是否保存？'), [
      // The draft is already saved, so this button only leaves the screen. The style `destructive`
      // just makes the button red, and has no effect on Android.
      { text: t('保存'), style: 'destructive', onPress: goBackOrToTabs },
      {
        text: t('放弃修改'),
        onPress: () => {
          deleteDraft();
          goBackOrToTabs();
        },
      },
      { text: t('取消'), style: 'cancel' },
    ]);
}
