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
 * Notifies the listeners that the stored test cases have changed. Not needed after `saveCases`,
 * which already notifies the listeners.
 */
export const notifyCasesChanged = (): void => changeListeners.forEach((onChange) => onChange());

export const getStoredCasesText = (): string | null => SyncStorage.getItem(CASES_KEY);

/**
 * Returns the stored test cases, or an example if nothing is stored. Throws if the stored text is
 * invalid.
 */
export const parseStoredCases = (text: string | null): PromptEvaluationCase[] =>
  text === null ? getDefaultPromptEvaluationCases() : parsePromptEvaluationCasesJson(text);

/**
 * Stores a backup of test cases that cannot be parsed, so that the user can repair them by hand.
 */
function backUpUnreadableCases(text: string | null): void {
  try {
    parseStoredCases(text);
  } catch {
    SyncStorage.setItem(CASES_BACKUP_KEY, text ?? '');
  }
}

export function saveCases(cases: PromptEvaluationCase[]): void {
  backUpUnreadableCases(getStoredCasesText());
  SyncStorage.setItem(CASES_KEY, serializePromptEvaluationCases(cases));
  notifyCasesChanged();
}
