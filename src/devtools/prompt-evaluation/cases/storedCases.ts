import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { parsePromptEvaluationCasesJson, serializePromptEvaluationCases } from './casesJson';
import { getDefaultPromptEvaluationCases } from './createPromptEvaluationCase';
import type { PromptEvaluationCase } from './PromptEvaluationCase';

const TEST_CASES_KEY = STORAGE_KEYS.PROMPT_EVALUATION_CASES;
const UNREADABLE_TEST_CASES_KEY = `${TEST_CASES_KEY}_unreadable`;

const changeListeners = new Set<() => void>();

export function subscribeToTestCases(onChange: () => void): () => void {
  changeListeners.add(onChange);
  return () => changeListeners.delete(onChange);
}

/**
 * Notifies the listeners that the stored test cases have changed. Not needed after
 * `changeStoredTestCases`, which already notifies the listeners.
 */
export const notifyTestCasesChanged = (): void => changeListeners.forEach((onChange) => onChange());

export const getStoredTestCasesJson = (): string | null => SyncStorage.getItem(TEST_CASES_KEY);

interface LoadedTestCases {
  cases: PromptEvaluationCase[];
  /** Set if the stored text is invalid. */
  failure?: { error: unknown };
}

/** Parses the stored text. Returns an example if nothing is stored or the text is invalid. */
export function loadTestCases(text: string | null): LoadedTestCases {
  if (text === null) return { cases: getDefaultPromptEvaluationCases() };
  try {
    return { cases: parsePromptEvaluationCasesJson(text) };
  } catch (error) {
    return { cases: getDefaultPromptEvaluationCases(), failure: { error } };
  }
}

/** Changes the stored test cases. Throws if `change` throws or the cases cannot be stored. */
export function changeStoredTestCases(
  change: (cases: PromptEvaluationCase[]) => PromptEvaluationCase[],
): void {
  // Load the latest cases, because the cases on the screen may be outdated.
  const text = getStoredTestCasesJson();
  const { cases, failure } = loadTestCases(text);
  const changedCases = change(cases);
  // Keep invalid cases, so that the user can repair them by hand.
  if (failure) SyncStorage.setItem(UNREADABLE_TEST_CASES_KEY, text ?? '');
  SyncStorage.setItem(TEST_CASES_KEY, serializePromptEvaluationCases(changedCases));
  notifyTestCasesChanged();
}
