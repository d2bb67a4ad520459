import { apiClient } from '@/core/api';
import { AbortedError, getSessionSignal, throwIfAborted } from '@/core/events';
import { getUserId } from '@/core/profile';
import { queryClient } from '@/core/query';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { clearSessionData } from '@/session';
import { shouldKeepLegacyData } from '../afterSignIn/localProfile';
import type { AcceptedSignIn } from './authApi';
import { markSignInComplete } from './signInAttempt';
import type { SignInTokens } from './signInTokens';

type SessionPhase =
  /** The account's tokens are stored, but the device still has the previous account's data. */
  | { kind: 'tokensStored'; accessToken: string | null }
  /** The account owns the data on this device. A sign-out aborts `sessionSignal`. */
  | { kind: 'ownsDevice'; sessionSignal: AbortSignal }
  /** The sign-in was undone, because it has failed or the user has cancelled it. */
  | { kind: 'undone' };

/**
 * The session that a sign-in begins. It can end before the sign-in is complete: the user can leave
 * the sign-in page, begin another sign-in or sign out, also in another tab. So the sign-in passes
 * each of its asynchronous steps to `rejectIfEnded`.
 */
export class NewSession {
  private readonly uid: string;
  private readonly tokens: SignInTokens;
  /** Aborted when the user cancels the sign-in. */
  private readonly attempt: AbortSignal;
  private phase: SessionPhase;

  private constructor(uid: string, tokens: SignInTokens, attempt: AbortSignal) {
    this.uid = uid;
    this.tokens = tokens;
    this.attempt = attempt;
    this.phase = { kind: 'tokensStored', accessToken: apiClient.getToken() };
  }

  /**
   * Signs the account in by storing its tokens. Until `complete` is called, a cancellation of the
   * sign-in, which aborts `attempt`, signs the account out again. Throws if the sign-in was already
   * cancelled.
   */
  static begin({ profile, tokens }: AcceptedSignIn, attempt: AbortSignal): NewSession {
    throwIfAborted(attempt);
    tokens.store();
    const session = new NewSession(profile.uid, tokens, attempt);
    attempt.addEventListener('abort', session.undo);
    return session;
  }

  /** Whether the account is still signed in. */
  readonly isSignedIn = (): boolean => {
    const accessToken = apiClient.getToken();
    if (!accessToken) return false;
    switch (this.phase.kind) {
      case 'tokensStored':
        return accessToken === this.phase.accessToken;
      case 'ownsDevice':
        // The API client may have refreshed the token, so compare the user ids instead.
        return !this.phase.sessionSignal.aborted && getUserId() === this.uid;
      case 'undone':
        return false;
    }
  };

  private throwIfEnded(): void {
    if (!this.isSignedIn()) throw new AbortedError('Another session has taken over');
  }

  /** Resolves to the result of a step, but rejects with AbortedError if the session has ended. */
  async rejectIfEnded<Result>(step: Promise<Result>): Promise<Result> {
    const result = await step;
    this.throwIfEnded();
    return result;
  }

  /**
   * Makes the account the owner of the data on this device. First deletes the previous account's
   * data. Rejects with AbortedError if the session ends in the meantime.
   */
  async takeOverDevice(): Promise<void> {
    await this.deletePreviousAccountData();
    this.throwIfEnded();
    this.becomeOwner();
  }

  /**
   * Deletes nothing if the same account signs in again, or if the data is from before the app had
   * accounts.
   */
  private async deletePreviousAccountData(): Promise<void> {
    if (getUserId() === this.uid) return;
    const isKept = await this.rejectIfEnded(shouldKeepLegacyData());
    if (isKept) return;
    // Before the deletion, this function saves unsynced data, which can take some seconds. If the
    // sign-in is cancelled meanwhile, keep the data: its owner may have signed in again.
    await clearSessionData({ force: true }, this.isSignedIn);
    queryClient.clear();
  }

  private becomeOwner(): void {
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, this.uid);
    // Deleting the previous account's data has aborted the previous signal, so read the new signal.
    this.phase = { kind: 'ownsDevice', sessionSignal: getSessionSignal() };
  }

  /** Keeps the account signed in when the user leaves the sign-in pages. */
  complete(): void {
    this.attempt.removeEventListener('abort', this.undo);
    markSignInComplete();
  }

  /**
   * Signs the account out again, unless another session has replaced this one. `tokens` keeps the
   * tokens, so that the user can repeat the sign-in with the same code.
   */
  readonly undo = (): void => {
    const wasSignedIn = this.isSignedIn();
    this.phase = { kind: 'undone' };
    if (wasSignedIn) this.tokens.removeFromStorage();
  };
}
