import { useEffect, useMemo, useReducer } from 'react';
import { toast } from '@/platform/toast';
import { confirm } from '../../parts/confirm';
import { attempt, tellFailure } from '../attempt';
import { getDefaultPromptEvaluationCases } from '../cases/createPromptEvaluationCase';
import { copyCase, putCase } from '../cases/editCases';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import { getStoredText, readStoredCases, saveCases } from '../cases/storedCases';

function read(text: string | null): {
  cases: PromptEvaluationCase[];
  failure?: { error: unknown };
} {
  try {
    return { cases: readStoredCases(text) };
  } catch (error) {
    return { cases: getDefaultPromptEvaluationCases(), failure: { error } };
  }
}

/** The user's cases and what can be done with them. */
export function usePromptEvaluationCases() {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  // Stored values can be edited by hand on the same screen, so that no copy is kept here.
  const text = getStoredText();
  const { cases, failure } = useMemo(() => read(text), [text]);
  useEffect(() => {
    if (!failure) return;
    tellFailure('Failed to load Prompt evaluation cases:', '測試集讀取失敗：', failure.error);
  }, [failure]);

  const replaceAll = (changed: PromptEvaluationCase[]) => {
    saveCases(changed);
    redraw();
  };
  const tryToReplaceAll = (changed: PromptEvaluationCase[], words?: string) =>
    attempt('Failed to store Prompt evaluation cases:', '儲存失敗：', () => {
      replaceAll(changed);
      if (words) toast.success(words);
    });

  return {
    cases,
    replaceAll,
    /** Throws what is wrong with the text. */
    put(json: string, openedId: string): void {
      replaceAll(putCase(cases, json, openedId));
      toast.success('測試集已儲存');
    },
    copy: (original: PromptEvaluationCase) =>
      tryToReplaceAll([...cases, copyCase(original)], '已複製測試集'),
    async remove({ id, name }: PromptEvaluationCase): Promise<void> {
      if (!(await confirm('刪除測試集', `確定刪除「${name}」？`, '刪除', true))) return;
      await tryToReplaceAll(cases.filter((other) => other.id !== id));
    },
  };
}
