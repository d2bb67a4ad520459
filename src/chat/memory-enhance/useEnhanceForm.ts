import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_TOAST, tellOnce } from '@/core/api';
import { getSummaryPrompt } from '@/core/remote-config';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useBackKey, useScreenWork, useUnsavedChanges } from '@/ui/kit';
import { hasEdits, readForm, type EnhanceEdits } from './enhanceForm';
import { saveEnhancement, trackWritten } from './saveEnhancement';

/**
 * The form follows the role, which changes with every new message, and what the user has touched
 * stays as it is.
 */
export function useEnhanceForm(contact: Contact) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const { data: defaultPrompt } = useQuery({
    queryKey: ['summaryPrompt'],
    queryFn: getSummaryPrompt,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  const [edits, setEdits] = useState<EnhanceEdits>({});
  const [isSaving, setIsSaving] = useState(false);
  /** A summary that was made here, and that the user has not written. */
  const [madeSummary, setMadeSummary] = useState<string>();

  const stored = readForm(contact, defaultPrompt);
  const form = { ...stored, ...edits };
  const change = (changes: EnhanceEdits) => setEdits((earlier) => ({ ...earlier, ...changes }));

  const save = async (): Promise<void> => {
    if (isSaving) return;
    setIsSaving(true);
    const { isHere } = begin();
    try {
      const enhancement = { roleId: contact.id, form, edits, onClean: change };
      if (!(await saveEnhancement(enhancement))) return;
      trackWritten(form, { prompt: stored.prompt, summary: madeSummary ?? stored.summary });
      // In the place of a failure before it.
      toast.success(t('保存成功'), API_TOAST);
      if (isHere()) leave();
    } catch (error) {
      tellOnce(error, t('保存失败,请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };
  const hasChanges = hasEdits(edits, stored);
  const leave = useUnsavedChanges({ hasChanges, isSaving, save });
  // Android's own key leaves without the question, but not in the middle of a save.
  useBackKey(isSaving ? goBackOrToTabs : leave);

  return {
    form,
    change,
    save,
    canSave: hasChanges,
    isSaving,
    takeSummary(result: Pick<typeof form, 'summary' | 'lastSummaryIndex' | 'lastSummarizedAt'>) {
      change(result);
      setMadeSummary(result.summary);
    },
  };
}

export type EnhanceFormState = ReturnType<typeof useEnhanceForm>;
