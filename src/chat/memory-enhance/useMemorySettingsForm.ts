import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { API_ERROR_TOAST } from '@/core/api';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useAndroidBackButton, useSaveAndLeave } from '@/ui/kit';
import { useDefaultSummaryPrompt } from '../summary/useDefaultSummaryPrompt';
import {
  omitUnchangedSettings,
  toMemorySettingsFormValues,
  type MemorySettingsEdits,
  type MemorySettingsFormValues,
} from './memorySettingsForm';
import { saveMemorySettings } from './saveMemorySettings';
import { useSummaryGeneration } from './useSummaryGeneration';

/**
 * Holds the form for a role's memory settings. Fields that the user has not edited always show the
 * stored values, because an automatic summary can update them at any time.
 */
export function useMemorySettingsForm(contact: Contact) {
  const { t } = useTranslation();
  const defaultPrompt = useDefaultSummaryPrompt();
  const [edits, setEdits] = useState<MemorySettingsEdits>({});
  /**
   * The latest summary that was generated on this screen. Used to distinguish it from the user's
   * own texts in analytics events.
   */
  const [generatedSummary, setGeneratedSummary] = useState<string>();

  const stored = toMemorySettingsFormValues(contact, defaultPrompt);
  const form = { ...stored, ...edits };
  const hasChanges = Object.keys(omitUnchangedSettings(edits, stored)).length > 0;

  const { isRunning: isSummarizing, run: generateSummary } = useSummaryGeneration(
    contact.id,
    (result) => {
      setEdits((earlier) => ({ ...earlier, ...result }));
      setGeneratedSummary(result.summary);
    },
  );

  async function save(): Promise<boolean> {
    if (isSummarizing) {
      // Do not save yet, because the summary that is being generated would be missing.
      toast(t('总结中...'), { id: 'summarizing' });
      return false;
    }
    const { isSaved, cleanedTexts } = await saveMemorySettings({ roleId: contact.id, form, edits });
    setEdits((earlier) => ({ ...earlier, ...cleanedTexts }));
    if (!isSaved) return false;
    trackEditedTexts(form, { ...stored, summary: generatedSummary ?? stored.summary });
    // Use the same id as the API client's toasts, so that this toast replaces the error of an
    // earlier attempt.
    toast.success(t('保存成功'), API_ERROR_TOAST);
    return true;
  }
  const { isSaving, saveAndLeave } = useSaveAndLeave({
    // Also ask users who leave while a summary is being generated, because the summary would be
    // lost.
    hasChanges: hasChanges || isSummarizing,
    save,
  });
  // If a link has opened this screen, there is no previous screen, and Android's back button would
  // close the app. Open the tabs instead.
  useAndroidBackButton(goBackOrToTabs);

  return {
    form,
    /** Changes settings in the form, except during a save, which would not include the changes. */
    change(changes: MemorySettingsEdits): void {
      if (isSaving) return;
      setEdits((earlier) => omitUnchangedSettings({ ...earlier, ...changes }, stored));
    },
    save: saveAndLeave,
    canSave: hasChanges && !isSummarizing,
    isSaving,
    isSummarizing,
    /** Generates a new summary with the prompt in the form, and puts the summary into the form. */
    generateSummary(): void {
      if (!isSaving) void generateSummary(form.prompt);
    },
  };
}

function trackEditedTexts(form: MemorySettingsFormValues, before: MemorySettingsFormValues): void {
  if (form.summary !== before.summary) sensorTrack.click('edit_summary_success');
  if (form.prompt !== before.prompt) sensorTrack.click('edit_prompt_success');
}

export type MemorySettingsFormState = ReturnType<typeof useMemorySettingsForm>;
