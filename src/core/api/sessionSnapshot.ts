import { getSessionSignal } from '../events/signals';
import { getRefreshToken, getSignInId, getToken } from './storedTokens';

/** The stored session at one moment, to find out later what has changed since. */
export interface SessionSnapshot {
  readonly accessToken: string | null;
  readonly refreshToken: string | null;
  readonly signInId: string | null;
  readonly signal: AbortSignal;
}

export const takeSessionSnapshot = (): SessionSnapshot => ({
  accessToken: getToken(),
  refreshToken: getRefreshToken(),
  signInId: getSignInId(),
  signal: getSessionSignal(),
});
