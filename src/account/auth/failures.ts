import {
  API_ERROR_TOAST,
  getServerError,
  isRefreshFailureHandled,
  isRejectedByServer,
  SERVER_ERROR_TEXT,
  showErrorToast,
} from '@/core/api';
import { getRequestErrorText } from '@/core/api/getRequestErrorText';
import { i18n } from '@/core/i18n';

/**
 * The options of all toasts about signing in, registering and linking accounts. Toasts about
 * request errors have the same id, so that an error replaces "Verifying…", and a success replaces
 * an earlier error.
 */
export const ACCOUNT_TOAST_OPTIONS = API_ERROR_TOAST;

/** An error whose message is written for the user. The message is a translation key. */
export class UserFacingError extends Error {}

function getUserFacingErrorText(error: unknown): string {
  if (error instanceof UserFacingError) return error.message;
  const hasResponse = getServerError(error).status > 0;
  return getRequestErrorText(error) ?? (hasResponse ? SERVER_ERROR_TEXT : '登录失败，请重试');
}

/**
 * Shows an error toast about a failed sign-in or another failed account action, such as linking
 * accounts. Shows nothing if the API client has already shown the server's message.
 */
export function showSignInError(error: unknown): void {
  const message = getUserFacingErrorText(error);
  showErrorToast(error, i18n.t(message, { defaultValue: message }));
}

/**
 * Whether the server has rejected the request with a 4xx status. Callers then assume that the same
 * request would fail again.
 */
export const hasClientErrorStatus = (error: unknown): boolean => {
  const { status } = getServerError(error);
  return status >= 400 && status < 500;
};

/**
 * Whether the server no longer accepts the session. If only the access token has expired, the API
 * client refreshes the tokens and repeats the request, so the caller gets no error.
 */
export const isSessionExpiredError = (error: unknown): boolean =>
  isRefreshFailureHandled(error) || isRejectedByServer(error, [401]);

const PHONE_NUMBER_TAKEN_ERROR_CODE = 1005;

export const isPhoneNumberTakenError = (error: unknown): boolean =>
  getServerError(error).code === PHONE_NUMBER_TAKEN_ERROR_CODE;
