import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST, showErrorToast } from '@/core/api';
import { getSummaryPrompt } from '@/core/remote-config';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useAndroidBackButton, useScreenTask, useUnsavedChanges } from '@/ui/kit';
import { hasEdits, toEnhanceForm, type EnhanceEdits } from './enhanceForm';
import { saveEnhancement, trackEditedTexts } from './saveEnhancement';

/**
 * Holds the form for a role's memory settings. Fields that the user has not edited always show the
 * stored settings, which an automatic summary may change at any time.
 */
export function useEnhanceForm(contact: Contact) {
  const { t } = useTranslation();
  const begin = useScreenTask();
  const { data: defaultPrompt } = useQuery({
    queryKey: ['summaryPrompt'],
    queryFn: getSummaryPrompt,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  const [edits, setEdits] = useState<EnhanceEdits>({});
  const [isSaving, setIsSaving] = useState(false);
  /**
   * The last summary that was generated on this screen. Analytics must not count it as a text of
   * the user.
   */
  const [generatedSummary, setGeneratedSummary] = useState<string>();

  const stored = toEnhanceForm(contact, defaultPrompt);
  const form = { ...stored, ...edits };
  const change = (changes: EnhanceEdits) => setEdits((earlier) => ({ ...earlier, ...changes }));

  const save = async (): Promise<void> => {
    if (isSaving) return;
    setIsSaving(true);
    const { isStillCurrent } = begin();
    try {
      const enhancement = { roleId: contact.id, form, edits, onTextsCleaned: change };
      const isSaved = await saveEnhancement(enhancement);
      if (!isSaved) return;
      trackEditedTexts(form, {
        prompt: stored.prompt,
        summary: generatedSummary ?? stored.summary,
      });
      // The id is that of the API client's toasts, so this toast replaces the error of an earlier
      // attempt.
      toast.success(t('保存成功'), API_ERROR_TOAST);
      if (isStillCurrent()) leave();
    } catch (error) {
      showErrorToast(error, t('保存失败,请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };
  const hasChanges = hasEdits(edits, stored);
  const leave = useUnsavedChanges({ hasChanges, isSaving, save });
  // Android's back button discards changes without asking. During a save, it must not close the
  // screen, so it uses the function that the guard can stop.
  useAndroidBackButton(isSaving ? goBackOrToTabs : leave);

  return {
    form,
    change,
    save,
    canSave: hasChanges,
    isSaving,
    takeSummary(result: Pick<typeof form, 'summary' | 'lastSummaryIndex' | 'lastSummarizedAt'>) {
      change(result);
      setGeneratedSummary(result.summary);
    },
  };
}

export type EnhanceFormState = ReturnType<typeof useEnhanceForm>;
