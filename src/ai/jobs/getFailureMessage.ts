import { getRequestErrorText } from '@/core/api/getRequestErrorText';
import { i18n } from '@/core/i18n';
import { isAuditRejectError, isNonRetryableJobError } from './jobErrors';

/**
 * Whether the error is caused by a bug in the app. Users must not see the message of such an error.
 */
export const isProgrammingError = (error: unknown): boolean =>
  error instanceof TypeError || error instanceof ReferenceError || error instanceof RangeError;

/**
 * Returns the error's message if users can understand it: the server's reason for a failed job, or
 * a translation key of the app. Other errors, such as database errors, have messages for
 * developers.
 */
function findUserFacingMessage(error: unknown): string | undefined {
  if (!(error instanceof Error)) return undefined;
  return isNonRetryableJobError(error) || i18n.exists(error.message) ? error.message : undefined;
}

/**
 * Returns an error text for the user, in the user's language. If the error has no message for
 * users, returns the translation of the key `fallback`.
 */
export function getFailureMessage(error: unknown, fallback: string): string {
  if (isAuditRejectError(error)) return i18n.t('内容未通过审核，请修改后重试');
  const message = getRequestErrorText(error) || findUserFacingMessage(error) || fallback;
  return i18n.t(message, { defaultValue: message });
}
