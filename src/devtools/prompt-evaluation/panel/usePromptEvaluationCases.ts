import { useEffect, useMemo, useReducer } from 'react';
import { toast } from '@/platform/toast';
import { confirm } from '../../parts/confirm';
import { runAndShowErrors, showFailure } from '../runAndShowErrors';
import { getDefaultPromptEvaluationCases } from '../cases/createPromptEvaluationCase';
import { copyCase, saveEditedCase } from '../cases/editCases';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import { getStoredCasesText, parseStoredCases, saveCases } from '../cases/storedCases';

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

/** Returns the stored test cases, and functions that change them. */
export function usePromptEvaluationCases() {
  const [, rerender] = useReducer((count: number) => count + 1, 0);
  // Read the storage at each render, because the user can also edit the stored text in another
  // section of this screen.
  const text = getStoredCasesText();
  const { cases, failure } = useMemo(() => loadCases(text), [text]);
  useEffect(() => {
    if (!failure) return;
    showFailure('Failed to load Prompt evaluation cases:', '測試集讀取失敗：', failure.error);
  }, [failure]);

  const replaceAll = (changed: PromptEvaluationCase[]) => {
    saveCases(changed);
    rerender();
  };
  /**
   * Replaces all cases. If the cases cannot be stored, shows an error instead of throwing it,
   * unlike `replaceAll`.
   */
  const tryToReplaceAll = (changed: PromptEvaluationCase[], successText?: string) =>
    runAndShowErrors('Failed to store Prompt evaluation cases:', '儲存失敗：', () => {
      replaceAll(changed);
      if (successText) toast.success(successText);
    });

  return {
    cases,
    replaceAll,
    /**
     * Adds or replaces a case. Throws an error with a message for the user if the JSON is invalid.
     */
    put(json: string, openedId: string): void {
      replaceAll(saveEditedCase(cases, json, openedId));
      toast.success('測試集已儲存');
    },
    copy: (original: PromptEvaluationCase) =>
      tryToReplaceAll([...cases, copyCase(original)], '已複製測試集'),
    async remove({ id, name }: PromptEvaluationCase): Promise<void> {
      const isConfirmed = await confirm('刪除測試集', `確定刪除「${name}」？`, '刪除', true);
      if (!isConfirmed) return;
      await tryToReplaceAll(cases.filter((other) => other.id !== id));
    },
  };
}
