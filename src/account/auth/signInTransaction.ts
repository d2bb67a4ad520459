import { apiClient } from '@/core/api';
import { checkIsLoggedIn, getSignInId } from '@/core/api/storedTokens';
import { AbortedError, getSessionSignal, throwIfAborted } from '@/core/events';
import { getUserId } from '@/core/profile';
import { queryClient } from '@/core/query';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { clearSessionData } from '@/session';
import { shouldMigrateLocalData } from '../afterSignIn/localProfile';
import { restoreMoments } from '../afterSignIn/restoreMoments';
import { linkSiblingAppAccountOncePerSignIn } from '../rebind/linkSiblingAppAccount';
import { beginRegistration } from '../register/registration';
import type { SignInDetailsWithTokens, SignInMethod } from './authApi';
import { markSignInComplete } from './signInAttempt';
import { trackLoginSucceeded } from './trackLogin';
import { clearUnfinishedSignIn, storeUnfinishedSignIn } from './unfinishedSignIn';

type SignInTransactionPhase =
  /** The account's tokens are stored, but the device still has the previous account's data. */
  | { kind: 'tokensStored' }
  /** The data on the device now belongs to this account. A sign-out aborts `sessionSignal`. */
  | { kind: 'ownsDevice'; sessionSignal: AbortSignal }
  /** The sign-in was undone, because it has failed or the user has cancelled it. */
  | { kind: 'undone' };

/** The result of replacing the previous account's data on this device. */
export interface AccountSwitchResult {
  /** Whether the account was linked to the user's account in Tascal, the sibling app. */
  isRebound: boolean;
  /** Whether the device has moments that are not in the cloud yet. */
  needsBackup: boolean;
}

/**
 * A sign-in that the server has accepted. `undo` can revert it until `complete` is called.
 *
 * The sign-in can end at any time: the user can leave the sign-in page, begin another sign-in or
 * sign out, also in another browser tab. So each asynchronous step goes through `rejectIfEnded`.
 *
 * The app can also close at any time. So the sign-in is stored until the device has the account's
 * data, and the next start of the app repeats a stored sign-in. Only this class stores it.
 */
export class SignInTransaction {
  private readonly method: SignInMethod;
  private readonly reply: SignInDetailsWithTokens;
  /** Aborted when the user cancels the sign-in. */
  private readonly attempt: AbortSignal;
  /**
   * Identifies the session whose tokens are stored. Another browser tab may replace them with the
   * tokens of another user.
   */
  private readonly signInId: string | null;
  private phase: SignInTransactionPhase = { kind: 'tokensStored' };

  private constructor(
    method: SignInMethod,
    reply: SignInDetailsWithTokens,
    attempt: AbortSignal,
    signInId: string | null,
  ) {
    this.method = method;
    this.reply = reply;
    this.attempt = attempt;
    this.signInId = signInId;
  }

  /**
   * Signs the user in by storing the tokens. If `attempt` is aborted before `complete` is called,
   * the user is signed out again.
   */
  static begin(
    method: SignInMethod,
    reply: SignInDetailsWithTokens,
    attempt: AbortSignal,
  ): SignInTransaction {
    throwIfAborted(attempt);
    // Store the sign-in before its tokens. If the app closed with only the tokens stored, its next
    // start would open the new account with the previous account's data. But if the tokens of an
    // older session are still stored, do not store the sign-in yet. Otherwise, the next start could
    // continue the sign-in with the older tokens.
    if (!checkIsLoggedIn()) storeUnfinishedSignIn({ method, reply });
    reply.tokens.store();
    const signInIdOfStoredTokens = getSignInId();
    const transaction = new SignInTransaction(method, reply, attempt, signInIdOfStoredTokens);
    attempt.addEventListener('abort', transaction.undo);
    return transaction;
  }

  /**
   * Whether this sign-in is still in effect. False after a sign-out or a newer sign-in, even one in
   * another browser tab.
   */
  readonly isSignedIn = (): boolean => {
    if (!apiClient.getToken() || getSignInId() !== this.signInId) return false;
    switch (this.phase.kind) {
      case 'tokensStored':
        return true;
      case 'ownsDevice':
        return !this.phase.sessionSignal.aborted && getUserId() === this.reply.profile.uid;
      case 'undone':
        return false;
    }
  };

  private throwIfEnded(): void {
    if (!this.isSignedIn()) throw new AbortedError('Another session has taken over');
  }

  /**
   * Waits for a step of the sign-in. If the session has ended in the meantime, rejects with
   * AbortedError, even if the step has failed with another error. The end of the session may have
   * caused that error.
   */
  async rejectIfEnded<Result>(step: Promise<Result>): Promise<Result> {
    try {
      return await step;
    } finally {
      this.throwIfEnded();
    }
  }

  /**
   * Deletes the previous account's data from this device, and restores the moments (posts) of the
   * new account. If a step fails or the session ends, signs the new account out again and rejects.
   */
  async switchDeviceToAccount(): Promise<AccountSwitchResult> {
    const { method, reply } = this;
    const { isSignUp, givenName, profile } = reply;
    try {
      // Store the sign-in, even if `begin` has already done so. Now that the tokens are stored,
      // `storeUnfinishedSignIn` also stores the sign-in details, with which the app can repeat the
      // sign-in after a browser crash.
      storeUnfinishedSignIn({ method, reply });
      const isRebound = await this.rejectIfEnded(linkSiblingAppAccountOncePerSignIn(method, reply));
      // Store whether the accounts were linked, because the server links them only once. A repeated
      // sign-in needs this result.
      storeUnfinishedSignIn({ method, reply: { ...reply, isRebound } });

      if (getUserId() !== profile.uid) await this.deletePreviousAccountData();
      this.becomeOwnerOfDeviceData();
      // Analytics counts each sign-in that the server has accepted, even if the next step fails.
      trackLoginSucceeded(method, isSignUp);
      const isNew = isSignUp && !isRebound;
      if (isNew) beginRegistration(givenName);
      const { needsBackup } = await this.rejectIfEnded(restoreMoments(profile.uid, { isNew }));
      clearUnfinishedSignIn();
      return { isRebound, needsBackup };
    } catch (error) {
      // Sign the user out again. The account's moments may not be restored yet, and the app would
      // later upload a backup without them.
      this.undo();
      throw error;
    }
  }

  /**
   * Deletes the previous account's data from this device. Early app versions had no accounts, so
   * data from such a version is kept if the app will move it to the new account.
   */
  private async deletePreviousAccountData(): Promise<void> {
    const isKept = await this.rejectIfEnded(shouldMigrateLocalData());
    if (isKept) return;
    // `clearSessionData` first saves the previous user's unsynced data. If the new user cancels the
    // sign-in in the meantime, `isSignedIn` returns false, and `clearSessionData` deletes nothing.
    await clearSessionData({ force: true }, this.isSignedIn);
    queryClient.clear();
  }

  /** Call this after the previous account's data was deleted. */
  private becomeOwnerOfDeviceData(): void {
    this.throwIfEnded();
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, this.reply.profile.uid);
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
   * Reverts the sign-in, but keeps the tokens in `reply.tokens`, so that the user can try again with
   * the same code. Does not change a newer session.
   */
  readonly undo = (): void => {
    if (this.phase.kind === 'undone') return;
    const wasSignedIn = this.isSignedIn();
    this.phase = { kind: 'undone' };
    if (wasSignedIn) this.reply.tokens.removeFromStorage();
    // Otherwise, the user has already signed out, or has signed in again in another browser tab.
    // Keep the stored tokens, because they may belong to the other tab. Only stop sending the token
    // from this tab. A newer sign-in in this tab is not affected, because it gets its token only
    // after `undo`.
    else apiClient.invalidToken();
  };
}
