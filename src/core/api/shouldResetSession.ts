import { isApiFailure, type ApiFailure } from './apiFailure';

/**
 * Thrown if the app has no refresh token. The server would refuse a token refresh without it, so
 * the app sends no request.
 */
export class MissingRefreshTokenError extends Error {
  constructor() {
    // With the status 401, the app tells users that they must sign in again.
    super('No refresh token available', { cause: { status: 401 } });
  }
}

const SESSION_ENDING_STATUSES = [400, 401, 403, 500];

/** Whether the session must end because its tokens could not be refreshed. */
export function shouldResetSession(error: unknown): error is ApiFailure | MissingRefreshTokenError {
  if (error instanceof MissingRefreshTokenError) return true;
  return isApiFailure(error) && SESSION_ENDING_STATUSES.includes(error.response?.status ?? 0);
}
