import { useTranslation } from 'react-i18next';
import { goBackOrToTabs, useAndroidBackButton, useAskBeforeDiscardingChanges } from '@/ui/kit';

interface AskBeforeLeavingEditorOptions {
  isCreate: boolean;
  hasUnsavedChanges: boolean;
  /** Whether a save is running that the user must wait for. */
  isLockedBySaving: boolean;
  save: () => Promise<void>;
}

/**
 * When the user leaves the editor with unsaved changes, asks whether to save or discard them. Returns
 * a function that leaves without asking.
 */
export function useAskBeforeLeavingEditor({
  isCreate,
  hasUnsavedChanges,
  isLockedBySaving,
  save,
}: AskBeforeLeavingEditorOptions): () => void {
  const { t } = useTranslation();
  // If a link has opened the editor, there is no previous screen, and Android's back button would
  // close the app. Open the tabs instead. The app asks about unsaved changes in this case, too.
  useAndroidBackButton(goBackOrToTabs);

  return useAskBeforeDiscardingChanges({
    hasChanges: hasUnsavedChanges,
    isSaving: isLockedBySaving,
    save,
    title: isCreate ? t('未保存的创建') : undefined,
    message: isCreate ? t('您有未保存的创建，是否保存？') : undefined,
    discardText: isCreate ? t('放弃创建') : undefined,
  });
}
