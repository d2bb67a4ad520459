import { apiClient } from '@/core/api';
import { checkIsLoggedIn, getSignInId } from '@/core/api/storedTokens';
import { AbortedError, throwIfAborted } from '@/core/events';
import type { SignInDetailsWithTokens, SignInMethod } from './authApi';
import type { SignInTokens } from './signInTokens';
import { storeUnfinishedSignIn } from './unfinishedSignIn';

/**
 * The session that a sign-in has begun. The session can end before the sign-in is complete, for
 * example if the user leaves the sign-in page, or signs out in another browser tab. So pass each
 * asynchronous step of the sign-in to `rejectIfEnded`.
 */
export class NewSession {
  /** Ensures that `undo` runs only once. A second call could disturb a newer session. */
  private isUndone = false;

  private constructor(
    private readonly tokens: SignInTokens,
    private readonly signInId: string | null,
  ) {}

  /**
   * Signs the user in by storing the tokens. Throws if the user has cancelled the `attempt`. If the
   * user cancels it later, signs the user out again. After `markSignInComplete`, nothing can cancel
   * the attempt any more.
   */
  static begin(
    method: SignInMethod,
    reply: SignInDetailsWithTokens,
    attempt: AbortSignal,
  ): NewSession {
    throwIfAborted(attempt);
    // While an older session's tokens are stored, do not store the sign-in details yet. If the app
    // closed now, its next start would continue this sign-in with the older tokens.
    // `switchDeviceToAccount` stores the details later.
    const hasOlderTokens = checkIsLoggedIn();
    // Store the sign-in details before the new tokens. If the app closed with only the tokens
    // stored, its next start would open the new account with the previous account's data.
    if (!hasOlderTokens) storeUnfinishedSignIn({ method, reply });
    reply.tokens.store();
    const session = new NewSession(reply.tokens, getSignInId());
    attempt.addEventListener('abort', session.undo);
    return session;
  }

  /** Whether the user is still signed in with this session. */
  readonly isSignedIn = (): boolean => checkIsLoggedIn() && getSignInId() === this.signInId;

  /**
   * Waits for a step of the sign-in. Rejects with AbortedError if the session has ended in the
   * meantime, even if the step has failed with another error.
   */
  async rejectIfEnded<Result>(step: Promise<Result>): Promise<Result> {
    await Promise.allSettled([step]);
    if (!this.isSignedIn()) throw new AbortedError('Another session has taken over');
    return step;
  }

  /** Signs the user out again. Does not change a newer session. */
  readonly undo = (): void => {
    if (this.isUndone) return;
    this.isUndone = true;
    if (this.isSignedIn()) {
      this.tokens.removeFromStorage();
      return;
    }
    // The stored tokens may belong to another browser tab's new session, so keep them. Only stop
    // sending this session's token. This cannot affect a newer sign-in in this tab, because
    // `beginSignInAttempt` triggers `undo` before the newer sign-in stores its tokens.
    apiClient.invalidToken();
  };
}
