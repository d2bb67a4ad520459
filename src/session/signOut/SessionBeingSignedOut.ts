import { getSignOutCause } from '@/core/api/sessionExpiry';
import { takeSessionSnapshot } from '@/core/api/sessionSnapshot';
import { getSignInId, getToken } from '@/core/api/storedTokens';

/** What has happened to a session since its sign-out began. */
export type SignOutState =
  /** The session has not changed, so the sign-out can continue. */
  | 'ending'
  /**
   * The sign-out has begun because the tokens could not be refreshed, but another tab has refreshed
   * them since. So the user stays signed in.
   */
  | 'renewed'
  /** The session has already ended, and another session may have begun. */
  | 'replaced';

/**
 * The session for which a sign-out has begun. After each `await`, call `getState` to check whether
 * the sign-out can continue.
 */
export class SessionBeingSignedOut {
  private readonly atStart = takeSessionSnapshot();
  readonly hasToken = this.atStart.accessToken !== null;
  /** Whether the app signs the user out because the tokens could not be refreshed. */
  readonly hasExpired = getSignOutCause() !== undefined;

  getState(): SignOutState {
    const { signal, signInId, accessToken } = this.atStart;
    if (signal.aborted || getSignInId() !== signInId) return 'replaced';
    const token = getToken();
    const isRenewed = this.hasExpired && token !== null && token !== accessToken;
    return isRenewed ? 'renewed' : 'ending';
  }
}
