import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { toast } from '@/platform/toast';
import { confirm } from '../../parts/confirm';
import { logAndShowError, runAndShowErrors } from '../runAndShowErrors';
import { getDefaultPromptEvaluationCases } from '../cases/createPromptEvaluationCase';
import { copyPromptEvaluationCase, replaceOrAddPromptEvaluationCase } from '../cases/editCases';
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
 * Returns the stored test cases. Call this right before each change, because the rendered cases may
 * be outdated.
 */
const readCurrentCases = (): PromptEvaluationCase[] => loadCases(getStoredCasesText()).cases;

/**
 * Returns the stored test cases, and functions that change them. If the stored text cannot be read,
 * the next change makes a backup of the text and replaces it.
 */
export function usePromptEvaluationCases() {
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
    /** Throws if the cases cannot be stored. `importCases` shows this error to the user. */
    replaceAllOrThrow: saveCases,
    /**
     * Adds or replaces a case. Throws an error with a message for the user if the JSON is invalid.
     * `CaseEditor` shows this message.
     */
    saveEditedOrThrow(json: string, openedId: string): void {
      saveCases(replaceOrAddPromptEvaluationCase(readCurrentCases(), json, openedId));
      toast.success('測試集已儲存');
    },
    // Unlike the functions above, `copy` and `remove` show errors to the user themselves.
    copy: (original: PromptEvaluationCase) =>
      saveOrShowError([...readCurrentCases(), copyPromptEvaluationCase(original)], '已複製測試集'),
    async remove({ id, name }: PromptEvaluationCase): Promise<void> {
      const isConfirmed = await confirm('刪除測試集', `確定刪除「${name}」？`, '刪除', true);
      if (!isConfirmed) return;
      await saveOrShowError(readCurrentCases().filter((other) => other.id !== id));
    },
  };
}
