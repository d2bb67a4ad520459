import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { configAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { useSaveAndLeave } from '@/ui/kit';
import {
  arePreferencesEqual,
  extractChatPreferences,
  findPreferenceProblem,
  limitChatPreferencesToMaxValues,
  type ChatPreferences,
} from './preferenceFields';
import { saveGlobalChatPreferences } from './saveGlobalChatPreferences';

/**
 * Holds the preferences while the user edits them. A user who leaves without saving is asked whether
 * to save the changes.
 */
export function usePreferenceForm() {
  const { t } = useTranslation();
  const stored = useAtomValue(configAtom);
  /** The unsaved changes. All other fields follow the stored preferences. */
  const [edits, setEdits] = useState<Partial<ChatPreferences>>({});

  const preferences: ChatPreferences = { ...extractChatPreferences(stored), ...edits };
  const hasChanges = !arePreferencesEqual(preferences, stored);

  const save = async (): Promise<boolean> => {
    const next = limitChatPreferencesToMaxValues(preferences);
    const problem = findPreferenceProblem(next);
    if (problem) {
      toast.error(t(problem));
      return false;
    }
    try {
      await rejectIfAborted(getSessionSignal(), saveGlobalChatPreferences(next));
      toast.success(t('保存成功'));
      return true;
    } catch (error) {
      showErrorToast(error, t('保存失败，请稍后重试'));
      return false;
    } finally {
      // Even if the upload has failed, this device has stored the changes and uses them. The next
      // save uploads them, too.
      setEdits({});
    }
  };
  const { isSaving, saveAndLeave } = useSaveAndLeave({ hasChanges, save });

  return {
    preferences,
    /** Ignores changes while the preferences are being saved. */
    change(changes: Partial<ChatPreferences>): void {
      if (!isSaving) setEdits((current) => ({ ...current, ...changes }));
    },
    isSaving,
    save: saveAndLeave,
  };
}
