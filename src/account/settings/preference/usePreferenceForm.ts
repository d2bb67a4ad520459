import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { configAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { useAskBeforeDiscardingChanges, useScreenTaskStarter } from '@/ui/kit';
import {
  arePreferencesEqual,
  extractChatPreferences,
  findPreferenceProblem,
  limitChatPreferencesToMaxValues,
  type ChatPreferences,
} from './preferenceFields';
import { saveGlobalChatPreferences } from './saveGlobalChatPreferences';

/**
 * Holds the preferences while the user edits them. `save` stores them and then leaves the screen. A
 * user who leaves without saving is asked whether to save the changes.
 */
export function usePreferenceForm() {
  const { t } = useTranslation();
  const stored = useAtomValue(configAtom);
  // Contains only the fields that the user has changed and not saved. All other fields follow the
  // stored preferences.
  const [edits, setEdits] = useState<Partial<ChatPreferences>>({});
  const preferences: ChatPreferences = { ...extractChatPreferences(stored), ...edits };
  const [isSaving, setIsSaving] = useState(false);
  const beginWork = useScreenTaskStarter();

  const save = async (): Promise<void> => {
    if (isSaving) return;
    const next = limitChatPreferencesToMaxValues(preferences);
    const problem = findPreferenceProblem(next);
    if (problem) {
      toast.error(t(problem));
      return;
    }
    setEdits(next);
    setIsSaving(true);
    const signal = getSessionSignal();
    const { isStillCurrent } = beginWork();
    try {
      await rejectIfAborted(signal, saveGlobalChatPreferences(next));
      toast.success(t('保存成功'));
      if (isStillCurrent()) leaveWithoutAsking();
    } catch (error) {
      // Only the upload has failed. The device has stored the preferences, so they are already in
      // effect, and the next save uploads them, too.
      showErrorToast(error, t('保存失败，请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };

  // Compare with the preferences that this device uses. The server may have older preferences,
  // because an upload can fail.
  const hasChanges = !arePreferencesEqual(preferences, stored);
  const leaveWithoutAsking = useAskBeforeDiscardingChanges({ hasChanges, isSaving, save });

  return {
    preferences,
    /** Ignores changes while the preferences are being saved. */
    change(changes: Partial<ChatPreferences>): void {
      if (!isSaving) setEdits((current) => ({ ...current, ...changes }));
    },
    isSaving,
    save,
  };
}
