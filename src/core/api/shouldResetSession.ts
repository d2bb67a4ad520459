import { isApiFailure } from './apiFailure';

export const NO_REFRESH_TOKEN = 'No refresh token available';

const SESSION_ENDING_STATUSES = [400, 401, 403, 500];

/** Whether this failure of a token refresh means that the session is over. */
export function shouldResetSession(error: unknown): boolean {
  if (error instanceof Error && error.message === NO_REFRESH_TOKEN) return true;
  return isApiFailure(error) && SESSION_ENDING_STATUSES.includes(error.response?.status ?? 0);
}
