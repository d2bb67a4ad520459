import { isAuditRejectError, isBusinessError } from '@/ai';
import { getServerWords, isUnanswered } from '@/core/api';
import { i18n } from '@/core/i18n';

/** What the user reads about a file that came to nothing. The second text is for a refusal. */
export function describeFailure(error: unknown, fallback: string, refused = fallback): string {
  // Some verdicts come without a reason, or with one that only developers understand.
  const isBareVerdict = isBusinessError(error) && !error.message;
  if (isBareVerdict || isAuditRejectError(error)) return i18n.t(refused);
  const words = getServerWords(error) ?? (error instanceof Error ? error.message : undefined);
  // A network that is down has no words for a user.
  return i18n.t(isUnanswered(error) || !words ? fallback : words);
}
