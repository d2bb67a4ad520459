import { apiClient } from '@/core/api';
import { AbortedError, getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';

/**
 * The session that a sign-in begins. A sign-out, another sign-in or another tab can end the session
 * at any time, also before the sign-in is complete. The session has two phases:
 * 1. Its tokens are stored, but the device still has the data of the previous account. Create the
 *    object at the beginning of this phase.
 * 2. `takeOverDevice` was called, and the account owns the data on this device.
 */
export class NewSession {
  private readonly uid: string;
  /** Aborted when the user cancels the sign-in. */
  private readonly cancelSignal: AbortSignal;
  private readonly firstToken = apiClient.getToken();
  /** Aborted when the session ends. Undefined until `takeOverDevice` is called. */
  private sessionSignal: AbortSignal | undefined;

  constructor(uid: string, cancelSignal: AbortSignal) {
    this.uid = uid;
    this.cancelSignal = cancelSignal;
  }

  /** Whether the account is still signed in. */
  readonly isSignedIn = (): boolean => {
    const token = apiClient.getToken();
    if (!token) return false;
    if (!this.sessionSignal) return token === this.firstToken;
    // Compare the user ids instead of the tokens, because the API client may have refreshed the
    // token.
    return !this.sessionSignal.aborted && getUserId() === this.uid;
  };

  /** Throws AbortedError if the user has cancelled the sign-in, or if the session has ended. */
  throwIfEnded(): void {
    if (this.cancelSignal.aborted || !this.isSignedIn()) {
      throw new AbortedError('Another session has taken over');
    }
  }

  /**
   * Makes the account the owner of the data on this device. Call this only after deleting the
   * previous account's data: the deletion aborts the old session signal, and this function reads
   * the new signal.
   */
  takeOverDevice(): void {
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, this.uid);
    this.sessionSignal = getSessionSignal();
  }
}
