import { apiClient } from '@/core/api';
import { checkIsLoggedIn, getSignInId } from '@/core/api/storedTokens';
import { AbortedError, throwIfAborted } from '@/core/events';
import type { SignInDetailsWithTokens, SignInMethod } from './authApi';
import type { SignInTokens } from './signInTokens';
import { storeUnfinishedSignIn } from './unfinishedSignIn';

/**
 * The session that a sign-in has begun. If the sign-in is cancelled before it is complete, because
 * the user leaves the page or begins another sign-in, the session ends again.
 *
 * The user can also sign out or sign in again in another browser tab. So each asynchronous step of
 * the sign-in goes through `rejectIfEnded`.
 */
export class NewSession {
  /** Ensures that `undo` runs only once. A second call could disturb a newer session. */
  private isUndone = false;

  private constructor(
    private readonly tokens: SignInTokens,
    private readonly signInId: string | null,
  ) {}

  /** Signs the user in by storing the tokens. Throws if the user has cancelled the `attempt`. */
  static begin(
    method: SignInMethod,
    reply: SignInDetailsWithTokens,
    attempt: AbortSignal,
  ): NewSession {
    throwIfAborted(attempt);
    // Store the sign-in before its tokens. If the app closed with only the tokens stored, its next
    // start would open the new account with the previous account's data. The exception is a device
    // that still has the tokens of an older session, because the next start could continue the
    // sign-in with those tokens. `switchDeviceToAccount` then stores the sign-in.
    const hasOlderTokens = checkIsLoggedIn();
    if (!hasOlderTokens) storeUnfinishedSignIn({ method, reply });
    reply.tokens.store();
    const session = new NewSession(reply.tokens, getSignInId());
    attempt.addEventListener('abort', session.undo);
    return session;
  }

  /** Whether the user is still signed in with this session. */
  readonly isSignedIn = (): boolean => checkIsLoggedIn() && getSignInId() === this.signInId;

  /**
   * Waits for a step of the sign-in. If the session has ended in the meantime, rejects with
   * AbortedError, even if the step has failed, because the end of the session may be the reason.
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
    // Another browser tab may have replaced the stored tokens, so keep them. Only stop sending the
    // token of this session. This cannot affect a newer sign-in in this tab, because a sign-in is
    // undone before the next one stores its tokens.
    apiClient.invalidToken();
  };
}
