import { findFailureWords } from '@/core/api/findFailureWords';
import { i18n } from '@/core/i18n';
import { isAuditRejectError, isBusinessError } from './jobErrors';

/** A fault of the app itself, which says nothing to the user. */
export const isDefect = (error: unknown): boolean =>
  error instanceof TypeError || error instanceof ReferenceError || error instanceof RangeError;

/**
 * The words that an error was made with, if they are for the user: those of the server about a job, or
 * a text of the app's own. All others, of the database or a phone's system, are for developers.
 */
function getOwnWords(error: unknown): string | undefined {
  if (!(error instanceof Error)) return undefined;
  return isBusinessError(error) || i18n.exists(error.message) ? error.message : undefined;
}

/**
 * What the user reads about a failure, in the user's language. The fallback, a key for translation,
 * is for one that says nothing of itself.
 */
export function getFailureWords(error: unknown, fallback: string): string {
  if (isAuditRejectError(error)) return i18n.t('内容未通过审核，请修改后重试');
  const words = findFailureWords(error) || getOwnWords(error) || fallback;
  return i18n.t(words, { defaultValue: words });
}
