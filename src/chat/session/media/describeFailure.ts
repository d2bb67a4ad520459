import { isAuditRejectError, isBusinessError } from '@/ai';
import { getServerWords, isApiFailure } from '@/core/api';
import { i18n } from '@/core/i18n';

/** What the user reads about a file that came to nothing. The second text is for a refusal. */
export function describeFailure(error: unknown, fallback: string, refused = fallback): string {
  // Some verdicts come without a reason, or with one that only developers understand.
  const isBareVerdict = isBusinessError(error) && !error.message;
  if (isBareVerdict || isAuditRejectError(error)) return i18n.t(refused);
  // Without an answer in words there are only those of the HTTP library, which are for developers.
  const own = error instanceof Error && !isApiFailure(error) ? error.message : undefined;
  return i18n.t(getServerWords(error) || own || fallback);
}
