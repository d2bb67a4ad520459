import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { toast } from '@/platform/toast';
import { confirm } from '../../parts/confirm';
import { logAndShowError, runAndShowErrors } from '../runAndShowErrors';
import { getDefaultPromptEvaluationCases } from '../cases/createPromptEvaluationCase';
import { copyCase, replaceOrAddCase } from '../cases/editCases';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import {
  getStoredCasesText,
  parseStoredCases,
  saveCases,
  subscribeToCases,
} from '../cases/storedCases';

interface LoadedCases {
  cases: PromptEvaluationCase[];
  /** The error, if the stored cases cannot be read. `cases` then contains only an example. */
  failure?: { error: unknown };
}

function loadCases(text: string | null): LoadedCases {
  try {
    return { cases: parseStoredCases(text) };
  } catch (error) {
    return { cases: getDefaultPromptEvaluationCases(), failure: { error } };
  }
}

/**
 * Reads the cases again before a change. They may differ from the ones that are shown, because the
 * user can edit the stored text in another section of this screen.
 */
const readCurrentCases = (): PromptEvaluationCase[] => loadCases(getStoredCasesText()).cases;

/**
 * Returns the stored test cases, and functions that change them. If the stored cases cannot be
 * read, the next change replaces them. `saveCases` then first keeps a backup of the unreadable
 * text.
 */
export function usePromptEvaluationCases() {
  // The user can edit the stored text in another section of this screen, which does not notify
  // `subscribeToCases`. React still shows the change, because this hook also reads the text at each
  // render.
  const text = useSyncExternalStore(subscribeToCases, getStoredCasesText, getStoredCasesText);
  const { cases, failure } = useMemo(() => loadCases(text), [text]);
  useEffect(() => {
    if (!failure) return;
    logAndShowError('Failed to load Prompt evaluation cases:', '測試集讀取失敗：', failure.error);
  }, [failure]);

  /** Replaces all cases. If they cannot be stored, shows an error. */
  const saveOrShowError = (changed: PromptEvaluationCase[], successText?: string) =>
    runAndShowErrors('Failed to store Prompt evaluation cases:', '儲存失敗：', () => {
      saveCases(changed);
      if (successText) toast.success(successText);
    });

  return {
    cases,
    /** Replaces all cases. Throws if they cannot be stored. */
    replaceAll: saveCases,
    /**
     * Adds or replaces a case. Throws an error with a message for the user if the JSON is invalid.
     */
    saveEdited(json: string, openedId: string): void {
      saveCases(replaceOrAddCase(readCurrentCases(), json, openedId));
      toast.success('測試集已儲存');
    },
    copy: (original: PromptEvaluationCase) =>
      saveOrShowError([...readCurrentCases(), copyCase(original)], '已複製測試集'),
    async remove({ id, name }: PromptEvaluationCase): Promise<void> {
      const isConfirmed = await confirm('刪除測試集', `確定刪除「${name}」？`, '刪除', true);
      if (!isConfirmed) return;
      await saveOrShowError(readCurrentCases().filter((other) => other.id !== id));
    },
  };
}
