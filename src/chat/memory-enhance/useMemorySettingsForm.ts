import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { API_ERROR_TOAST } from '@/core/api';
import { getSummaryPrompt } from '@/core/remote-config';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import {
  goBackOrToTabs,
  useAndroidBackButton,
  useAskBeforeDiscardingChanges,
  useScreenTaskStarter,
} from '@/ui/kit';
import type { SummaryResult } from '../summary';
import { useExclusiveTask } from '../useExclusiveTask';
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
  const startScreenTask = useScreenTaskStarter();
  const { data: defaultPrompt } = useQuery({
    queryKey: ['summaryPrompt'],
    queryFn: getSummaryPrompt,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  const [edits, setEdits] = useState<MemorySettingsEdits>({});
  const { isBusy: isSaving, run } = useExclusiveTask();
  /**
   * The latest summary that was generated on this screen. Used to distinguish it from the user's
   * own texts in analytics events.
   */
  const [generatedSummary, setGeneratedSummary] = useState<string>();

  const stored = toMemorySettingsFormValues(contact, defaultPrompt);
  const form = { ...stored, ...edits };
  /**
   * Puts a generated summary or moderated texts into the form. Unlike `change`, this also works
   * while the form is being saved.
   */
  const addEdits = (added: MemorySettingsEdits) =>
    setEdits((earlier) => ({ ...earlier, ...added }));

  const { isRunning: isSummarizing, run: generateSummary } = useSummaryGeneration(
    contact.id,
    (result: SummaryResult) => {
      addEdits(result);
      setGeneratedSummary(result.summary);
    },
  );

  const hasChanges = Object.keys(omitUnchangedSettings(edits, stored)).length > 0;
  // Before the user leaves, ask about unsaved changes and about a summary that is still being
  // generated, because both would be lost. `leave` closes the screen without asking.
  const leave = useAskBeforeDiscardingChanges({
    hasChanges: hasChanges || isSummarizing,
    isSaving,
    save,
  });
  // If a link has opened this screen, there is no previous screen, and Android's back button would
  // close the app. Open the tabs instead.
  useAndroidBackButton(goBackOrToTabs);

  /**
   * Saves the form, and closes the screen afterwards. Does nothing while a summary is being
   * generated, because the save would not include the summary. Never rejects.
   */
  function save(): Promise<void> {
    return run(async () => {
      if (isSummarizing) {
        toast(t('总结中...'), { id: 'summarizing' });
        return;
      }
      const { isStillCurrent } = startScreenTask();
      const result = await saveMemorySettings({
        roleId: contact.id,
        form,
        edits,
        onTextsCleaned: addEdits,
      });
      if (result !== 'saved') return;
      trackEditedTexts(form, { ...stored, summary: generatedSummary ?? stored.summary });
      // Use the same id as the API client's toasts, so that this toast replaces the error of an
      // earlier attempt.
      toast.success(t('保存成功'), API_ERROR_TOAST);
      if (isStillCurrent()) leave();
    });
  }

  /**
   * Changes settings in the form. Does nothing while the form is being saved, because the save
   * would not include the changes.
   */
  function change(changes: MemorySettingsEdits): void {
    if (isSaving) return;
    setEdits((earlier) => omitUnchangedSettings({ ...earlier, ...changes }, stored));
  }

  return {
    form,
    change,
    save,
    canSave: hasChanges && !isSummarizing,
    isSaving,
    isSummarizing,
    /** Generates a new summary with the prompt in the form, and puts the summary into the form. */
    generateSummary: () => void generateSummary(form.prompt),
  };
}

function trackEditedTexts(form: MemorySettingsFormValues, before: MemorySettingsFormValues): void {
  if (form.summary !== before.summary) sensorTrack.click('edit_summary_success');
  if (form.prompt !== before.prompt) sensorTrack.click('edit_prompt_success');
}

export type MemorySettingsFormState = ReturnType<typeof useMemorySettingsForm>;
