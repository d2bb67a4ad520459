import { useQuery } from '@tanstack/react-query';
import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getSummaryPrompt } from '@/core/remote-config';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { useBackKey, useUnsavedChanges } from '@/ui/kit';
import { hasEdits, readForm, type EnhanceEdits } from './enhanceForm';
import { saveEnhancement, trackWritten } from './saveEnhancement';

/**
 * The form follows the role, which changes with every new message, and what the user has touched
 * stays as it is.
 */
export function useEnhanceForm(contact: Contact) {
  const { t } = useTranslation();
  const navigation = useNavigation();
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
    try {
      const enhancement = { roleId: contact.id, form, edits, onClean: change };
      if (!(await saveEnhancement(enhancement))) return;
      trackWritten(form, { prompt: stored.prompt, summary: madeSummary ?? stored.summary });
      toast.success(t('保存成功'));
      // The user may have gone somewhere else meanwhile.
      if (navigation.isFocused()) leave();
    } catch {
      // The texts could not be checked, of which the API client has told the user.
    } finally {
      setIsSaving(false);
    }
  };
  const hasChanges = hasEdits(edits, stored);
  const leave = useUnsavedChanges({ hasChanges, save });
  // Android's own key leaves without the question.
  useBackKey(leave);

  return {
    form,
    change,
    save,
    canSave: hasChanges && !isSaving,
    takeSummary(result: Pick<typeof form, 'summary' | 'lastSummaryIndex' | 'lastSummarizedAt'>) {
      change(result);
      setMadeSummary(result.summary);
    },
  };
}

export type EnhanceFormState = ReturnType<typeof useEnhanceForm>;
