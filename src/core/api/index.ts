export { apiClient } from './apiClient';
export { apiPath } from './apiPath';
export { isApiFailure, type ApiErrorBody, type ApiFailure } from './apiFailure';
export {
  getServerErrorText,
  hasErrorCode,
  isRejectedByServer,
  isNetworkError,
  mayServerHaveProcessedRequest,
  WITHOUT_ERROR_TOASTS,
  getServerError,
  SERVER_ERROR_TEXT,
} from './failures';
export { API_HEADER_KEYS } from './headers';
export { PERMANENT_ERROR_STATUSES } from './permanentErrorStatuses';
export { isRefreshFailureHandled, onSessionExpired } from './sessionExpiry';
export { shouldResetSession } from './shouldResetSession';
export { checkIsLoggedIn } from './storedTokens';
export { API_ERROR_TOAST, getAlreadyShownErrorText, showErrorToast } from './showErrorToast';
export type { ApiEnvironment, ApiRequestOptions } from './types';
export { waitWithTimeout } from './waitWithTimeout';
