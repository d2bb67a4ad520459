import { suspendSession } from '@/core/api/tokens';

/**
 * The tokens of a sign-in, which may not be stored on the device yet. The user is signed in as soon
 * as the tokens are stored.
 */
export class SignInTokens {
  /** Stores the tokens on the device. Undefined if the tokens are already stored. */
  private storeHeldTokens: (() => void) | undefined;

  private constructor(storeHeldTokens: (() => void) | undefined) {
    this.storeHeldTokens = storeHeldTokens;
  }

  /** Use this for tokens that are not on the device yet. `store` then calls `storeTokens`. */
  static createUnstored(storeTokens: () => void): SignInTokens {
    return new SignInTokens(storeTokens);
  }

  /** Use this for tokens that are already stored on the device. `store` then does nothing. */
  static createStored(): SignInTokens {
    return new SignInTokens(undefined);
  }

  /**
   * Whether the tokens have been stored on the device. Stays true after a normal sign-out, although
   * the sign-out deletes the tokens.
   */
  get isStored(): boolean {
    return this.storeHeldTokens === undefined;
  }

  /** Signs the user in by storing the tokens. Does nothing if they are stored already. */
  store(): void {
    this.storeHeldTokens?.();
    this.storeHeldTokens = undefined;
  }

  /**
   * Signs the user out, but keeps the tokens in this object, so that the user can sign in again
   * without a new code.
   */
  removeFromStorage(): void {
    this.storeHeldTokens = suspendSession();
  }
}
