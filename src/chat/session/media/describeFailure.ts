import { isAuditRejectError } from '@/ai';
import { isUnanswered, readFailure } from '@/core/api';
import { i18n } from '@/core/i18n';

/** What the user reads about a file that came to nothing. The second text is for a refusal. */
export function describeFailure(error: unknown, fallback: string, refused = fallback): string {
  if (isAuditRejectError(error)) return i18n.t(refused);
  const words = readFailure(error).message ?? (error instanceof Error ? error.message : '');
  // A network that is down has no words for a user.
  return i18n.t(isUnanswered(error) || !words ? fallback : words);
}
