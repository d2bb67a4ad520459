import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { parsePromptEvaluationCasesJson, serializePromptEvaluationCases } from './casesJson';
import { getDefaultPromptEvaluationCases } from './createPromptEvaluationCase';
import type { PromptEvaluationCase } from './PromptEvaluationCase';

const CASES_KEY = STORAGE_KEYS.PROMPT_EVALUATION_CASES;
const CASES_BACKUP_KEY = `${CASES_KEY}_unreadable`;

export const getStoredText = (): string | null => SyncStorage.getItem(CASES_KEY);

/**
 * Returns the user's cases, or an example if there are none. Throws if the stored text is invalid.
 */
export const readStoredCases = (text: string | null): PromptEvaluationCase[] =>
  text === null ? getDefaultPromptEvaluationCases() : parsePromptEvaluationCasesJson(text);

/** Keeps a copy of stored cases that cannot be parsed, so that the user can repair them by hand. */
function backUpIfUnreadable(text: string | null): void {
  try {
    readStoredCases(text);
  } catch {
    SyncStorage.setItem(CASES_BACKUP_KEY, text ?? '');
  }
}

export function saveCases(cases: PromptEvaluationCase[]): void {
  backUpIfUnreadable(getStoredText());
  SyncStorage.setItem(CASES_KEY, serializePromptEvaluationCases(cases));
}
