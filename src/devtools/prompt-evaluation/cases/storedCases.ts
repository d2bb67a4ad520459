import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { parsePromptEvaluationCasesJson, serializePromptEvaluationCases } from './casesJson';
import { getDefaultPromptEvaluationCases } from './createPromptEvaluationCase';
import type { PromptEvaluationCase } from './PromptEvaluationCase';

const CASES_KEY = STORAGE_KEYS.PROMPT_EVALUATION_CASES;
const CASES_BACKUP_KEY = `${CASES_KEY}_unreadable`;

const changeListeners = new Set<() => void>();

export function subscribeToCases(onChange: () => void): () => void {
  changeListeners.add(onChange);
  return () => changeListeners.delete(onChange);
}

/**
 * Notifies the listeners that the stored test cases have changed. Not needed after
 * `changeStoredCases`, which already notifies the listeners.
 */
export const notifyCasesChanged = (): void => changeListeners.forEach((onChange) => onChange());

export const getStoredCasesText = (): string | null => SyncStorage.getItem(CASES_KEY);

interface LoadedCases {
  cases: PromptEvaluationCase[];
  /** Set if the stored text is invalid. */
  failure?: { error: unknown };
}

/** Parses the stored text. Returns an example if nothing is stored or the text is invalid. */
export function loadCases(text: string | null): LoadedCases {
  if (text === null) return { cases: getDefaultPromptEvaluationCases() };
  try {
    return { cases: parsePromptEvaluationCasesJson(text) };
  } catch (error) {
    return { cases: getDefaultPromptEvaluationCases(), failure: { error } };
  }
}

/** Changes the stored test cases. Throws if `change` throws or the cases cannot be stored. */
export function changeStoredCases(
  change: (cases: PromptEvaluationCase[]) => PromptEvaluationCase[],
): void {
  // Load the latest cases, because the cases on the screen may be outdated.
  const text = getStoredCasesText();
  const { cases, failure } = loadCases(text);
  const changedCases = change(cases);
  // Keep invalid cases, so that the user can repair them by hand.
  if (failure) SyncStorage.setItem(CASES_BACKUP_KEY, text ?? '');
  SyncStorage.setItem(CASES_KEY, serializePromptEvaluationCases(changedCases));
  notifyCasesChanged();
}
