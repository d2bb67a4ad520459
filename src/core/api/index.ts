export { apiClient } from './apiClient';
export { apiPath } from './apiPath';
export { isApiFailure, type ApiErrorBody, type ApiFailure } from './apiFailure';
export {
  FINAL_ANSWERS,
  getServerWords,
  isAnswer,
  isRefused,
  isUnanswered,
  mayHaveHappened,
  QUIETLY,
  readFailure,
  SERVER_TROUBLE,
} from './failures';
export { API_HEADER_KEYS } from './headers';
export { isRefreshFailureHandled, onSessionExpired } from './sessionExpiry';
export { shouldResetSession } from './shouldResetSession';
export { checkIsLoggedIn } from './storedTokens';
export { API_TOAST, getShownWords, tellOnce } from './tellOnce';
export type { ApiEnvironment, ApiRequestOptions } from './types';
export { waitBriefly } from './waitBriefly';
