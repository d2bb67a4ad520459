import { apiClient } from '@/core/api';
import { getSignInId } from '@/core/api/storedTokens';
import { AbortedError, getSessionSignal, throwIfAborted } from '@/core/events';
import { getUserId } from '@/core/profile';
import { queryClient } from '@/core/query';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { clearSessionData } from '@/session';
import { shouldMoveLocalDataToAccount } from '../afterSignIn/localProfile';
import type { SignInDetailsWithTokens } from './authApi';
import { markSignInComplete } from './signInAttempt';
import type { SignInTokens } from './signInTokens';

type SignInTransactionPhase =
  /** The account's tokens are stored, but the device still has the previous account's data. */
  | { kind: 'tokensStored' }
  /** The data on the device now belongs to this account. A sign-out aborts `sessionSignal`. */
  | { kind: 'ownsDevice'; sessionSignal: AbortSignal }
  /** The sign-in was undone, because it has failed or the user has cancelled it. */
  | { kind: 'undone' };

/**
 * The session that a sign-in begins. It can end before the sign-in is complete: the user can leave
 * the sign-in page, begin another sign-in or sign out, also in another tab. So the sign-in passes
 * each of its asynchronous steps to `rejectIfEnded`.
 */
export class SignInTransaction {
  private readonly uid: string;
  private readonly tokens: SignInTokens;
  /** Aborted when the user cancels the sign-in. */
  private readonly attempt: AbortSignal;
  /**
   * Identifies the session whose tokens are stored. Another browser tab may replace them with the
   * tokens of another user.
   */
  private readonly signInId = getSignInId();
  private phase: SignInTransactionPhase = { kind: 'tokensStored' };

  private constructor(uid: string, tokens: SignInTokens, attempt: AbortSignal) {
    this.uid = uid;
    this.tokens = tokens;
    this.attempt = attempt;
  }

  /**
   * Signs the user in by storing the tokens. If `attempt` is aborted before `complete` is called,
   * the user is signed out again.
   */
  static begin(
    { profile, tokens }: SignInDetailsWithTokens,
    attempt: AbortSignal,
  ): SignInTransaction {
    throwIfAborted(attempt);
    tokens.store();
    const session = new SignInTransaction(profile.uid, tokens, attempt);
    attempt.addEventListener('abort', session.undo);
    return session;
  }

  /**
   * Whether this sign-in is still in effect. False after a sign-out or a newer sign-in, also in
   * another browser tab.
   */
  readonly isSignedIn = (): boolean => {
    if (!apiClient.getToken() || getSignInId() !== this.signInId) return false;
    switch (this.phase.kind) {
      case 'tokensStored':
        return true;
      case 'ownsDevice':
        return !this.phase.sessionSignal.aborted && getUserId() === this.uid;
      case 'undone':
        return false;
    }
  };

  private throwIfEnded(): void {
    if (!this.isSignedIn()) throw new AbortedError('Another session has taken over');
  }

  /**
   * Waits for a step of the sign-in. Rejects with AbortedError if the session has ended in the
   * meantime.
   */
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
   * Deletes the previous account's data from this device, unless the same account signs in again.
   * Early app versions had no accounts, so data from such a version is kept if the app will move it
   * to the new account.
   */
  private async deletePreviousAccountData(): Promise<void> {
    if (getUserId() === this.uid) return;
    const isKept = await this.rejectIfEnded(shouldMoveLocalDataToAccount());
    if (isKept) return;
    // The user may cancel this sign-in while the previous user's unsynced data is being saved.
    // `isSignedIn` then returns false, so that nothing is deleted.
    await clearSessionData({ force: true }, this.isSignedIn);
    queryClient.clear();
  }

  private becomeOwner(): void {
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, this.uid);
    // Read the signal only now. Deleting the previous account's data has ended the old session, and
    // this session has a new signal.
    this.phase = { kind: 'ownsDevice', sessionSignal: getSessionSignal() };
  }

  /**
   * Finishes the sign-in. From now on, leaving the sign-in pages no longer signs the account out.
   */
  complete(): void {
    this.attempt.removeEventListener('abort', this.undo);
    markSignInComplete();
  }

  /**
   * Reverts the sign-in, but keeps the tokens in `tokens`, so that the user can try again with the
   * same code. Does not change a newer session.
   */
  readonly undo = (): void => {
    if (this.phase.kind === 'undone') return;
    const wasSignedIn = this.isSignedIn();
    this.phase = { kind: 'undone' };
    if (wasSignedIn) this.tokens.removeFromStorage();
    // Another browser tab may have signed in another user. Keep that user's stored tokens, but stop
    // sending the token of this sign-in.
    else apiClient.invalidToken();
  };
}
