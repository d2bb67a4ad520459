import { isApiFailure } from './apiFailure';

export const NO_REFRESH_TOKEN_MESSAGE = 'No refresh token available';

const SESSION_ENDING_STATUSES = [400, 401, 403, 500];

/** Whether the session must end because its tokens could not be refreshed. */
export function shouldResetSession(error: unknown): boolean {
  if (error instanceof Error && error.message === NO_REFRESH_TOKEN_MESSAGE) return true;
  return isApiFailure(error) && SESSION_ENDING_STATUSES.includes(error.response?.status ?? 0);
}
